/*
 * Decides for each kind of news whether there is something to tell, and tells it through the queue
 * that is passed in. Most conditions read marks and data that AppInformationDataManager holds, and
 * telling a thing clears its mark or takes the data out. Some marks are shared:
 * appInformationPending serves both the important news and the notices, and unreadMailPending
 * serves the greetings about important, excess and other mail, so the order in which these are
 * asked matters. News of a friend is taken out of FellowNews instead, and expiring mail depends on
 * a time in the KVS.
 */
#include "scenes/greetings/NewsGreetings.h"

#include "data/news/AppInformationDataManager.h"
#include "data/social/FellowNews.h"
#include "data/social/MessageDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/UtilityForKVS.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/CampaignInformationModel.h"
#include "db/models/user/MessageModel.h"
#include "db/models/user/RankingDataModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/greetings/FellowNewsPopup.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/greetings/NewsPictures.h"
#include "sound/SoundManager.h"
#include "text/message_list.h"
#include "text/worldmap.h"
#include "ui/news/NoticesLayer.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupBoxSprite.h"

using namespace rzresource::worldmap;

namespace {

// isMailExpiring() reads the time under this key and tellOfExpiringMail() writes it. Both have to
// use the same key and the same store, or the player would be told again at each arrival.
constexpr const char* kExpiringMailToldAt = "mailDeadlinePopup";
constexpr int kGap = RZPopupWindow::MARGIN / 2;

AppInformationDataManager& login() {
    return AppInformationDataManager::getInstance();
}

engine::Node* createBox(const std::string& text) {
    RZPopupBoxSprite* box =
        RZPopupBoxSprite::create(text, {249, 30}, {.background = RZPopupBoxSprite::BORDER});
    // The height of 30 is only a start; the width of 249 stays and the box grows with its text.
    box->resizeHeightForLabel();
    return box;
}

PopupRow headline(const std::string& text) {
    return {text, PopupRow::FONT_COLOR_NORMAL, PopupRow::FONT_PATTERN_16_B};
}

// ---- the inbox ----------------------------------------------------------------------------------

// Its only button leads there, so it is told only once.
void sendToInbox(Greetings& queue, const std::string& title, const std::string& text,
                 bool isWarning) {
    // Cleared when the popup is asked for, not when its button is tapped. The conditions for
    // important, excess and other mail all read this mark, so one popup silences the other two as
    // well.
    login().unreadMailPending = false;
    queue.show({.title = title,
                .isWarning = isWarning,
                .rows = {kGap, PopupRow::boxed(text)},
                .buttons = {Popup::ok([&queue] { queue.leave(WayOut::Messages); })}});
}

// ---- campaigns ----------------------------------------------------------------------------------

// One after the other, the last first. Those without a picture have nothing to show.
void showNext(Greetings& queue, std::vector<CampaignInformationModel> campaigns) {
    // Takes campaigns off the end until one yields a picture. Of A, B and C, where C has no
    // picture, C is dropped, B is shown and only A remains for the next call.
    engine::Sprite* picture = nullptr;
    CampaignInformationModel campaign;
    while (!picture && !campaigns.empty()) {
        campaign = campaigns.back();
        campaigns.pop_back();
        picture = NewsPictures::create(campaign.bannerName);
    }
    // Reached when the list is used up or was empty from the start. The mark stays set until then,
    // so campaigns that were interrupted halfway are still pending. No popup is shown here, so
    // nothing keeps the queue waiting.
    if (!picture) {
        login().campaignPending = false;
        return;
    }
    // The remaining campaigns are captured by value, because the local list is gone by the time a
    // button is tapped. The queue is captured by reference and has to outlive the popup.
    const auto goOn = [&queue, campaigns] { showNext(queue, campaigns); };
    // Only the id is copied, as the local campaign doesn't live until the tap. The ban is stored
    // before the next popup is built.
    const auto never = [goOn, id = campaign.appInformationId.value()] {
        CampaignInformationModel::disableCampaign(id);
        goOn();
    };
    // This button isn't one of those given to queue.show(), so it plays the tap sound itself. It
    // neither closes the popup nor goes on to the next campaign: the shop is pushed over the
    // screen. When no shop can be created, nothing but the sound happens.
    const auto goToShop = [&queue] {
        SoundManager::playTapSE();
        if (RZSceneBase* shop = WaysOut::create(WayOut::Shop, queue.getScreen())) {
            queue.getScreen().pushScene(shop);
        }
    };
    // Used for the popup and for placing the button, so that both stay in step: half of 290 puts
    // the button at 145.
    constexpr float kWidth = 290;
    // The picture has room for the shop's button at its foot.
    const auto addWayToShop = [goToShop](RZPopupWindow& window) {
        constexpr float kHeight = 85;
        RZCommonButton* const button =
            RZPopupWindow::createButton(CAMPAIGN_POPUP_BUTTON_TO_SHOP, goToShop);
        button->setPosition({kWidth / 2, kHeight});
        window.addChild(
            UtilityForLayout::packageCommonButton(button, window.getMenuButtonPriority()));
    };
    // Closing is the choice marked as back, so going back leads to the next campaign and doesn't
    // ban this one.
    queue.show({.rows = {kGap, addWayToShop, 0, picture, kGap},
                .width = kWidth,
                .buttons = {{.label = CAMPAIGN_POPUP_BUTTON_CLOSE, .then = goOn, .isBack = true},
                            {CAMPAIGN_POPUP_BUTTON_BAN, never}}});
    // Noted as soon as the popup has been asked for, whichever button is tapped later.
    campaign.lastPopupAt = Clock::wallSeconds();
    keepNote([&campaign] { campaign.update(); });
}

}  // namespace

// ---- the operators ------------------------------------------------------------------------------

bool hasImportantNews() {
    return login().appInformationPending && !AppInformationModel::getImportantText().empty();
}

// Leaves appInformationPending set, because hasNotices() still needs it. The important news
// therefore has to be told before showNotices(), which clears the mark for both.
void showImportantNews(Greetings& queue) {
    queue.show({.title = IMPORTANT_MESSAGE_LABEL,
                .isWarning = true,
                .rows = {kGap, PopupRow::scrolled(AppInformationModel::getImportantText())},
                .buttons = {Popup::ok()}});
}

bool hasCampaigns() {
    return login().campaignPending;
}

// The active campaigns are read once and then handed from popup to popup, so one that starts in
// the meantime isn't among them.
void showCampaigns(Greetings& queue) {
    showNext(queue, CampaignInformationModel::getActiveCampaigns(Clock::wallSeconds()));
}

bool hasNotices() {
    return login().appInformationPending;
}

void showNotices(Greetings& queue) {
    // From here on hasImportantNews() is false too, since it reads the same mark.
    login().appInformationPending = false;
    // The layer receives the hold, and the queue waits until the layer calls it.
    queue.getScreen().popups().add(NoticesLayer::create(queue.getScreen(), queue.hold()));
}

// ---- friends ------------------------------------------------------------------------------------

bool hasNewsOfFriend() {
    return FellowNews::current().has_value();
}

// Call it only after hasNewsOfFriend() has said yes, since the optional is read without a check.
// The exchange empties the shared place, so the same news isn't told twice.
void tellOfFriend(Greetings& queue) {
    const FellowNews news = *std::exchange(FellowNews::current(), std::nullopt);
    const auto close = queue.closing();
    // The popup and the screen's popups get the same function, so whichever of them closes it ends
    // the same greeting.
    queue.getScreen().popups().show(createFellowNewsPopup(news, close), close);
    RankingDataModel::updateRankingNoticeTime(Clock::wallSeconds());
}

// ---- what the login brought ---------------------------------------------------------------------

static void addLoginBonus(Popup& popup,
                          const AppInformationDataManager::LoginBonusInformation& bonus) {
    // The total is given in any case, and gains only when they are above zero. With 7 logins, 100
    // money, no points and no jewels, the text is the line for 7 followed by the line for 100.
    std::string text = formatText(LOGIN_BONUS_DETAIL_2.get(), bonus.totalLogin);
    if (bonus.increaseMoney > 0) {
        text += formatText(LOGIN_BONUS_MONEY.get(), bonus.increaseMoney);
    }
    if (bonus.increaseFellowshipPoint > 0) {
        text += formatText(LOGIN_BONUS_FRIEND.get(), bonus.increaseFellowshipPoint);
    }
    if (bonus.increaseJewel > 0) {
        text += formatText(LOGIN_BONUS_JEWEL.get(), bonus.increaseJewel);
    }
    popup.add({headline(LOGIN_BONUS_DETAIL_4), kGap, createBox(text)});
}

static void addSupport(Popup& popup,
                       const AppInformationDataManager::QuestSupportInformation& support) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int draws = user.getCanFriendGashaNum();
    std::string text;
    if (support.supportFellowCount > 0) {
        text += formatText(HELPER_HISTORY_DETAIL_1.get(), support.supportFellowCount);
    }
    // The joining text is needed only when both kinds of helper are named. With 2 fellows and 3
    // adventurers the parts are 1, 2 and 3; with 0 fellows and 3 adventurers it is part 3 alone.
    if (support.supportAdventurerCount > 0) {
        text += (text.empty() ? "" : HELPER_HISTORY_DETAIL_2.get()) +
                formatText(HELPER_HISTORY_DETAIL_3.get(), support.supportAdventurerCount);
    }
    text += HELPER_HISTORY_DETAIL_4.get();
    text += HELPER_HISTORY_DETAIL_5.get();
    text += formatText(HELPER_HISTORY_DETAIL_6.get(), support.increaseFellowshipPoint);
    // Without a draw to make, an empty string takes the place of that line.
    popup.add(
        {headline(HELPER_HISTORY_TITLE), kGap,
         lines({createBox(text), formatText(HELPER_HISTORY_DETAIL_7.get(), user.getFriendPoint()),
                draws > 0 ? formatText(HELPER_HISTORY_DETAIL_8.get(), draws) : std::string(),
                LOGIN_BONUS_DETAIL_1})});
}

bool hasLoginBonus() {
    return login().loginBonus || login().questSupportInfo;
}

void showLoginBonus(Greetings& queue) {
    // Bonus and support share one popup, and either may be missing. Each is taken out as it is
    // added, so hasLoginBonus() is false afterwards.
    Popup popup{.buttons = {Popup::ok()}};
    if (const auto bonus = std::exchange(login().loginBonus, std::nullopt)) {
        addLoginBonus(popup, *bonus);
    }
    if (const auto support = std::exchange(login().questSupportInfo, std::nullopt)) {
        addSupport(popup, *support);
    }
    queue.show(popup);
}

// ---- the inbox ----------------------------------------------------------------------------------

bool hasImportantMessage() {
    // A full inbox is left to isInboxFull(), so these two are never true together. The messages
    // are searched only when the mark is set and there is room.
    return login().unreadMailPending && !MessageDataManager::isMessageBoxFull() &&
           MessageModel::isImportantMessageExist();
}

void tellOfImportantMessage(Greetings& queue) {
    sendToInbox(queue, UNREAD_IMPORTANT_MESSAGE_TITLE, UNREAD_IMPORTANT_MESSAGE_TEXT, true);
}

bool isInboxFull() {
    return login().unreadMailPending && MessageDataManager::isMessageBoxFull();
}

// This doesn't rule out important mail or a full inbox. It has to be asked after those two, whose
// popups clear the mark; otherwise forgetMail() would swallow them.
bool hasOtherMail() {
    return login().unreadMailPending && MessageModel::isNewMessageAmongAll();
}

// Shows nothing and takes no hold, so the queue moves straight on.
void forgetMail(Greetings&) {
    login().unreadMailPending = false;
}

void tellOfFullInbox(Greetings& queue) {
    sendToInbox(queue, MAIL_FRIEND_APPROVAL, MAILBOX_FULL, false);
}

// Doesn't depend on unreadMailPending. The day is checked first, which spares the search through
// the mail once the player has been told today. Asking doesn't store the time, so a day without
// expiring mail is checked again at the next arrival.
bool isMailExpiring() {
    const int64_t now = Clock::wallSeconds();
    if (!UtilityForKVS::checkIsDayChangedValueFromKVS(kExpiringMailToldAt, now, Store::Alternate)) {
        return false;
    }
    const auto unread = findRows<MessageModel>(MessageModel::IsRead == false).all();
    return std::ranges::any_of(unread, [now](const MessageModel& mail) {
        // The kind of mail is checked first, so the expiry time is read only from mail that has
        // one to consider.
        return mail.isExpirationMessage() &&
               MessageModel::isNearingExpiration(mail.giftExpireAt->timeStamp(), now);
    });
}

void tellOfExpiringMail(Greetings& queue) {
    // Stored before the popup appears, so the day counts as told however the popup ends.
    UtilityForKVS::setTimeToKVS(kExpiringMailToldAt, Clock::wallSeconds(), Store::Alternate);
    queue.show(
        {.title = MAIL_FRIEND_APPROVAL,
         .rows = {kGap, PopupRow::boxed(rzresource::message_list::RECEIPT_DUE_DATE_NOTIFICATION)},
         .buttons = {Popup::ok()}});
}
