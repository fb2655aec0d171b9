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
#include "scenes/greetings/CampaignPopup.h"
#include "scenes/greetings/FellowNewsPopup.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/greetings/NewsPictures.h"
#include "sound/SoundManager.h"
#include "text/message_list.h"
#include "text/worldmap.h"
#include "ui/news/NoticesLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::worldmap;

namespace {

constexpr const char* kExpiringMailToldAt = "mailDeadlinePopup";

AppInformationDataManager& login() {
    return AppInformationDataManager::getInstance();
}

RZPopupWindow* createWindow(const std::function<void()>& close) {
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    window->addYesButton(close);
    window->addHeight(RZPopupWindow::MARGIN);
    return window;
}

void addBox(RZPopupWindow& window, const std::string& text,
            RZPopupBoxSprite::BACKGROUND_COLOR background = RZPopupBoxSprite::BEIGE) {
    RZPopupBoxSprite* box = RZPopupBoxSprite::create(text, {249, 30}, {.background = background});
    box->resizeHeightForLabel();
    window.addItem(box);
    window.addHeight(RZPopupWindow::MARGIN / 2);
}

void show(Greetings& queue, RZPopupWindow* window, const std::function<void()>& close) {
    window->resizeHeight();
    queue.getScreen().popups().show(window, close);
}

// ---- the inbox ----------------------------------------------------------------------------------

// OK and the back key both lead there, so it is told only once.
void sendToInbox(Greetings& queue, const char* title, const char* text,
                 FontCodes::FONT_COLOR titleColor) {
    login().unreadMailPending = false;
    const auto goThere = [&queue, stay = queue.closing()] {
        if (WaysOut::leave(queue.getScreen(), WayOut::Messages)) {
            SoundManager::playTapSE();
        } else {
            stay();
        }
    };
    RZPopupWindow* window = createWindow(goThere);
    addBox(*window, text);
    window->addTitle(title, titleColor);
    show(queue, window, goThere);
}

// ---- campaigns ----------------------------------------------------------------------------------

// One after the other, the last first. Those without a picture have nothing to show.
void showNext(Greetings& queue, std::vector<CampaignInformationModel> campaigns) {
    engine::Sprite* picture = nullptr;
    CampaignInformationModel campaign;
    while (!picture && !campaigns.empty()) {
        campaign = campaigns.back();
        campaigns.pop_back();
        picture = NewsPictures::create(campaign.bannerName);
    }
    if (!picture) {
        login().campaignPending = false;
        return;
    }
    const auto goOn = [&queue, campaigns] { showNext(queue, campaigns); };
    const auto close = queue.closing(goOn);
    const auto never = queue.closing([goOn, id = campaign.appInformationId.value()] {
        CampaignInformationModel::disableCampaign(id);
        goOn();
    });
    const auto goToShop = [&queue] {
        SoundManager::playTapSE();
        if (RZSceneBase* shop = WaysOut::create(WayOut::Shop, queue.getScreen())) {
            queue.getScreen().pushScene(shop);
        }
    };
    queue.getScreen().popups().show(createCampaignPopup(picture, close, never, goToShop), close);
    campaign.lastPopupAt = Clock::wallSeconds();
    keepNote([&campaign] { campaign.update(); });
}

}  // namespace

// ---- the operators ------------------------------------------------------------------------------

bool hasImportantNews() {
    return login().appInformationPending && !AppInformationModel::getImportantText().empty();
}

void showImportantNews(Greetings& queue) {
    const auto close = queue.closing();
    RZPopupWindow* window = createWindow(close);
    window->addScrollText(AppInformationModel::getImportantText());
    window->addHeight(RZPopupWindow::MARGIN / 2);
    window->addTitle(IMPORTANT_MESSAGE_LABEL, FontCodes::FONT_COLOR_RED);
    show(queue, window, close);
}

bool hasCampaigns() {
    return login().campaignPending;
}

void showCampaigns(Greetings& queue) {
    showNext(queue, CampaignInformationModel::getActiveCampaigns(Clock::wallSeconds()));
}

bool hasNotices() {
    return login().appInformationPending;
}

void showNotices(Greetings& queue) {
    login().appInformationPending = false;
    queue.getScreen().popups().add(NoticesLayer::create(queue.getScreen(), queue.hold()));
}

// ---- friends ------------------------------------------------------------------------------------

bool hasNewsOfFriend() {
    return FellowNews::current().has_value();
}

void tellOfFriend(Greetings& queue) {
    const FellowNews news = *std::exchange(FellowNews::current(), std::nullopt);
    const auto close = queue.closing();
    queue.getScreen().popups().show(createFellowNewsPopup(news, close), close);
    RankingDataModel::updateRankingNoticeTime(Clock::wallSeconds());
}

// ---- what the login brought ---------------------------------------------------------------------

static void addLoginBonus(RZPopupWindow& window,
                          const AppInformationDataManager::LoginBonusInformation& bonus) {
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
    addBox(window, text, RZPopupBoxSprite::BORDER);
    window.addLabel(LOGIN_BONUS_DETAIL_4, FontCodes::FONT_COLOR_NORMAL,
                    FontCodes::FONT_PATTERN_16_B);
}

static void addSupport(RZPopupWindow& window,
                       const AppInformationDataManager::QuestSupportInformation& support) {
    window.addLabel(LOGIN_BONUS_DETAIL_1);
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    if (const int draws = user.getCanFriendGashaNum(); draws > 0) {
        window.addColorLabel(formatText(HELPER_HISTORY_DETAIL_8.get(), draws));
    }
    window.addColorLabel(formatText(HELPER_HISTORY_DETAIL_7.get(), user.getFriendPoint()));
    std::string text;
    if (support.supportFellowCount > 0) {
        text += formatText(HELPER_HISTORY_DETAIL_1.get(), support.supportFellowCount);
    }
    if (support.supportAdventurerCount > 0) {
        text += (text.empty() ? "" : HELPER_HISTORY_DETAIL_2.get()) +
                formatText(HELPER_HISTORY_DETAIL_3.get(), support.supportAdventurerCount);
    }
    text += HELPER_HISTORY_DETAIL_4.get();
    text += HELPER_HISTORY_DETAIL_5.get();
    text += formatText(HELPER_HISTORY_DETAIL_6.get(), support.increaseFellowshipPoint);
    addBox(window, text, RZPopupBoxSprite::BORDER);
    window.addLabel(HELPER_HISTORY_TITLE, FontCodes::FONT_COLOR_NORMAL,
                    FontCodes::FONT_PATTERN_16_B);
    window.addHeight(RZPopupWindow::MARGIN);
}

bool hasLoginBonus() {
    return login().loginBonus || login().questSupportInfo;
}

void showLoginBonus(Greetings& queue) {
    const auto close = queue.closing();
    RZPopupWindow* window = createWindow(close);
    if (const auto support = std::exchange(login().questSupportInfo, std::nullopt)) {
        addSupport(*window, *support);
    }
    if (const auto bonus = std::exchange(login().loginBonus, std::nullopt)) {
        addLoginBonus(*window, *bonus);
    }
    window->addHeight(RZPopupWindow::MARGIN);
    show(queue, window, close);
}

// ---- the inbox ----------------------------------------------------------------------------------

bool hasImportantMessage() {
    return login().unreadMailPending && !MessageDataManager::isMessageBoxFull() &&
           MessageModel::isImportantMessageExist();
}

void tellOfImportantMessage(Greetings& queue) {
    sendToInbox(queue, UNREAD_IMPORTANT_MESSAGE_TITLE.get(), UNREAD_IMPORTANT_MESSAGE_TEXT.get(),
                FontCodes::FONT_COLOR_RED);
}

bool isInboxFull() {
    return login().unreadMailPending && MessageDataManager::isMessageBoxFull();
}

bool hasOtherMail() {
    return login().unreadMailPending && MessageModel::isNewMessageAmongAll();
}

void forgetMail(Greetings&) {
    login().unreadMailPending = false;
}

void tellOfFullInbox(Greetings& queue) {
    sendToInbox(queue, MAIL_FRIEND_APPROVAL.get(), MAILBOX_FULL.get(),
                FontCodes::FONT_COLOR_NORMAL);
}

bool isMailExpiring() {
    const int64_t now = Clock::wallSeconds();
    if (!UtilityForKVS::checkIsDayChangedValueFromKVS(kExpiringMailToldAt, now, Store::Alternate)) {
        return false;
    }
    const auto unread = litesql::select<MessageModel>(MessageModel::MessageType ==
                                                          MessageModel::MESSAGE_TYPE_GIFT &&
                                                      MessageModel::IsRead == false)
                            .all();
    return std::ranges::any_of(unread, [now](const MessageModel& mail) {
        return mail.isExpirationMessage() &&
               MessageModel::isNearingExpiration(mail.giftExpireAt->timeStamp(), now);
    });
}

void tellOfExpiringMail(Greetings& queue) {
    UtilityForKVS::setTimeToKVS(kExpiringMailToldAt, Clock::wallSeconds(), Store::Alternate);
    const auto close = queue.closing();
    RZPopupWindow* window = createWindow(close);
    addBox(*window, rzresource::message_list::RECEIPT_DUE_DATE_NOTIFICATION);
    window->addTitle(MAIL_FRIEND_APPROVAL);
    show(queue, window, close);
}
