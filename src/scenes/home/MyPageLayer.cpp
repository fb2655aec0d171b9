/*
 * Builds the home screen's picture: scenery, buttons, bounty board, speech balloons and the marks
 * that ask for attention. init() sets up all but the characters, and the alliance marks need the
 * button that addButtons() has made before. The buttons' taps run through press(), which hands a
 * HomeButton to the owner's callback once the menu is enabled. Marks go through setMark(), one
 * place for each kind, so that a refresh replaces the old one. The characters follow later with
 * showDeck(), which also turns touches on, as the touch handlers rely on m_deck.
 */
#include "scenes/home/MyPageLayer.h"

#include <algorithm>
#include <cmath>

#include "data/errand/ErrandBook.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/shop/ShopNews.h"
#include "data/social/AllianceChat.h"
#include "data/social/Invitations.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/UtilityForKVS.h"
#include "db/models/user/MessageModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserShopNoticeModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/home/BountyAnnouncements.h"
#include "scenes/home/IslandButton.h"
#include "scenes/home/MyPageBeginnerFreeGashaBalloonLayer.h"
#include "scenes/home/MyPageDeckLayer.h"
#include "scenes/home/MyPageEventBalloonLayer.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/errand/ErrandDetailWindow.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/mypage.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZAttentionBadge.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Rect;
using engine::Sprite;
using namespace rzlayout::mypage;
namespace badge = rzlayout::attention_badge;

namespace {

// From back to front. The light lies over the characters, and the marks lie over the buttons since
// they are children of this layer and not of the buttons.
enum ZOrder {
    Z_BACKGROUND,
    Z_CHARACTERS,
    Z_LIGHT,
    Z_HEADER,
    Z_BOARD,
    Z_BUTTONS,
    Z_MARKS,
    Z_ANNOUNCEMENTS,
};
constexpr int kMenuPriority = TouchPriority::LIST;
// The footer lies below.
constexpr float kFooterTop = 128;
// A finger that went less than this sideways counts as a tap.
constexpr float kSwipe = 10;
// addEventButton() reads this key and removeCurrentEventListBadge() writes it. Another string
// would lose the time already stored and bring the mark back.
constexpr const char* kEventsSeen = "currenteventlist_dailychek";

// Makes a new sprite at each call, as a node can have only one parent and several marks may show
// at once.
Sprite* exclamation() {
    return Sprite::create(badge::COMMON_ATTENTION_EXCLAMATION.getFilename());
}

// Keeps the order of the picks, so the number that getErrandNote() answers counts in that same
// order. Without picks the list is empty and no event balloon is made.
std::vector<MyPageEventBalloonLayer::Note> getErrandNotes() {
    std::vector<MyPageEventBalloonLayer::Note> notes;
    for (const Errand& errand : ErrandBook::getInstance().getPicks()) {
        notes.push_back({errand.title, errand.id, static_cast<float>(errand.popupSeconds)});
    }
    return notes;
}

// Takes only the id and looks the errand up when the balloon is tapped. An errand that is gone by
// then, or a current scene of another kind, makes the tap do nothing.
void showErrand(int64_t errandId) {
    auto* home = dynamic_cast<RZNormalScene*>(RZScene<RZSceneBase>::current());
    const Errand* errand = ErrandBook::getInstance().find(errandId);
    if (home && errand) {
        ErrandDetailWindow::show(*home, *errand);
    }
}

// Whether the shop has something that the player hasn't been told of there.
bool hasShopNews() {
    using Notice = UserShopNoticeModel;
    // Asking also writes: the stored flags are first brought up to date, then the answer is read
    // back from them.
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // A flag that is up already needs no second look at the goods.
    if (!Notice::getShopNoticeNeedsNewGoodsIcon() && areGoodsNew(user)) {
        Notice::updateShopNoticeNeedsNewGoodsIcon(true);
    }
    // A sale is looked for as new only while its flag is down. With the flag up, the one question
    // is whether the sale still runs.
    if (Notice::getShopNoticeMyPageSaleIcon()) {
        if (!user.getOnSale()) {
            Notice::updateShopNoticeMyPageSaleIcon(false);
            Notice::updateShopNoticeNeedsNewGoodsIcon(false);
        }
    } else if (isSaleNew(user)) {
        Notice::updateShopNoticeMyPageSaleIcon(true);
    }
    return Notice::getShopNoticeNeedsNewGoodsIcon() || Notice::getShopNoticeMyPageSaleIcon();
}

}  // namespace

MyPageLayer* MyPageLayer::create(int64_t background, Pressed pressed) {
    return engine::make<MyPageLayer>(background, std::move(pressed));
}

bool MyPageLayer::init(int64_t background, Pressed pressed) {
    if (!Layer::init()) {
        return false;
    }
    m_pressed = std::move(pressed);
    // Only the mode is chosen here; showDeck() turns the touches on.
    setTouchMode(engine::TouchMode::OneByOne);
    // The same number chooses the background and the light, yet each falls back to its first
    // picture by itself if its own file is missing.
    addScenery(HOME_BG, background, Z_BACKGROUND);
    addScenery(HOME_BACK_EFFECT, background, Z_LIGHT);
    addChild(UtilityForLayout::createSpriteFromRZLayout(HOME_HEADER), Z_HEADER);
    addButtons();
    addEventButton();
    addBountyBoard();
    addBalloons();

    // Popups over the home change these marks.
    LiveText::keep(
        this,
        [] {
            // The text is a summary and not meant for display: "1 0" stands for a new invitee and
            // nothing to do. The callback ignores it and asks Invitations again.
            const Invitations& invitations = Invitations::getInstance();
            return formatText("%d %d", invitations.hasNewInvitee(), invitations.hasSomethingToDo());
        },
        [this, requests = MessageModel::getUnapprovedFriendRequestCount()](const std::string&) {
            // The number of requests was counted once, while the layer was built, and is used
            // again at each later run.
            updateFriendAttention(requests);
        });
    updateShopAttention();
    // A hidden button must get no mark: hiding the button would not hide it, as the mark hangs on
    // the layer.
    if (m_alliance->isVisible() &&
        UserAllianceDataManager::getInstance().getLatestRequestAppliedAt() != 0) {
        const Rect button = HOME_BTN_ALLIANCE.getRect();
        // Eight inside the upper right corner. The chat mark takes the upper left one, so both can
        // be seen together.
        setMark(Mark::Alliance, exclamation(),
                {button.x + button.width - 8, button.y + button.height - 8});
    }
    updateAllianceChatAttention();
    // From here on roomChanged() repeats the update above.
    LiveRoom::getInstance().addListener(this);
    if (const int count = MessageModel::getUnreadMailCount()) {
        setMark(Mark::Mail, RZAttentionBadge::create(count), badge::POP_MAIL.getCenterPoint());
    }
    if (MessageModel::hasUnreadExpirationMessage()) {
        // Thirty to the left of the mail count, so that the warning doesn't cover its middle.
        setMark(
            Mark::MailEnd,
            UtilityForLayout::safeCreateForCCSprite("common_attention_exclamation_triangle.png"),
            badge::POP_MAIL.getCenterPoint() - Point{30, 0});
    }
    if (UserConditionModel::isShowBountyRankingAttentionFlag()) {
        setMark(Mark::BountyRanking, exclamation(), HOME_BOUNTY_RANKING_ATTENTION.getCenterPoint());
    }
    return true;
}

// The layout's file name is a pattern into which the number is put.
void MyPageLayer::addScenery(const rzlayout::Layout& layout, int64_t number, int zOrder) {
    const auto fileOf = [&](int64_t i) {
        return formatText(layout.getFilename(), static_cast<int>(i));
    };
    std::string file = fileOf(number);
    // Zero means that no background was asked for. It gets picture 1, and so does a number without
    // a file: if there is none for 7, the name is formed anew with 1.
    if (number == 0 || !UtilityForFile::isExistFile(file)) {
        file = fileOf(1);
    }
    if (RZSSPlayer* player = RZSSPlayer::create(file, 0)) {
        player->setPosition(layout.getCenterPoint());
        addChild(player, zOrder);
    }
}

// ---- the buttons --------------------------------------------------------------------------------

void MyPageLayer::addButtons() {
    // Answers the menu, so that a caller can show or hide the button later. Only the alliance
    // needs that, which is why it isn't in the table below.
    const auto add = [this](const rzlayout::Layout& layout, HomeButton button) {
        RZMenuItemSprite* item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
        item->setTag(static_cast<int>(button));
        item->enableTapAnimation();
        item->setCallback([this, button] { press(button); });
        RZMenu* menu = UtilityForLayout::packageCommonButton(item, kMenuPriority);
        addChild(menu, Z_BUTTONS);
        return menu;
    };
    const std::pair<const rzlayout::Layout&, HomeButton> buttons[] = {
        {HOME_BTN_FRIEND, HomeButton::Friends},
        {HOME_BTN_MAIL, HomeButton::Mail},
        {HOME_BTN_NOTICE, HomeButton::Notices},
        {HOME_BTN_SHOP, HomeButton::Shop},
        {HOME_BTN_HOME_EDIT, HomeButton::Edit},
        {HOME_BTN_BOUNTY_RANKING, HomeButton::BountyRanking},
        {HOME_BTN_MENU, HomeButton::Menu},
    };
    for (const auto& [layout, button] : buttons) {
        add(layout, button);
    }
    // Decided once, while the layer is built. Without a built facility a plain picture of the lock
    // stands there, which takes no taps, and m_island stays null.
    if (std::ranges::any_of(MiningIslandDataManager::getInstance().getFacilities(),
                            &FacilityData::isBuilt)) {
        m_island = IslandButton::create({.tapped = [this] { press(HomeButton::MiningIsland); },
                                         .flung = [this] { press(HomeButton::Harvest); }});
        addChild(m_island, Z_BUTTONS);
    } else {
        addChild(UtilityForLayout::createSpriteFromRZLayout(HOME_BTN_MININGISLAND_LOCK), Z_BUTTONS);
    }

    // The button is made even if it is locked and merely hidden, so openAlliance() has only to
    // show it.
    m_alliance = add(HOME_BTN_ALLIANCE, HomeButton::Alliance);
    if (!TutorialContentLockUtility::isUnlockContentCategory(
            MstUnlockLevelModel::UNLOCK_CATEGORY_ALLIANCE)) {
        m_alliance->setVisible(false);
        // What stays while the lock breaks, and the lock.
        m_allianceLock = UtilityForLayout::safeCreateForCCSprite("home_pirates_alliance_lock2.png");
        // The lock has to be the first child of the picture below it, because getAllianceLock()
        // answers that one.
        UtilityForKorvel::addChildAt(
            m_allianceLock,
            UtilityForLayout::safeCreateForCCSprite(HOME_BTN_ALLIANCE_LOCK.getFilename()),
            UtilityForKorvel::getNodeCenter(m_allianceLock->getContentSize()));
        m_allianceLock->setPosition(HOME_BTN_ALLIANCE_LOCK.getCenterPoint());
        addChild(m_allianceLock, Z_BUTTONS);
    }
}

void MyPageLayer::addEventButton() {
    RZMenuItemSprite* item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(HOME_BTN_EVENTS);
    const engine::Size& size = item->getContentSize();
    // Without the animation the item stays blank but can still be pressed.
    if (RZSSPlayer* player = RZSSPlayer::create("mypage_btn_event_incomplete.ssd", 0)) {
        player->setPosition({size.width / 2, size.height / 2});
        item->addChild(player);
    }
    // The layout counts this point from the middle of the game window, so the middle is added.
    const Point place = HOME_BTN_EVENTS.getPoint() + UtilityForKorvel::getGameWindowCenter();
    item->setPosition(place);
    item->enableTapAnimation();
    item->setCallback([this] { press(HomeButton::Events); });
    RZMenu* menu = RZMenu::createWithItem(item);
    // With the menu at the origin the item's place is also a place in this layer, and the mark
    // below can use it.
    menu->setPosition({});
    menu->setTouchPriority(kMenuPriority);
    addChild(menu, Z_BUTTONS);
    // The mark comes back when the day has changed since the time stored at the last look at the
    // events.
    if (UtilityForKVS::checkIsDayChangedValueFromKVS(kEventsSeen, Clock::wallSeconds(),
                                                     Store::Alternate)) {
        setMark(Mark::Events, exclamation(), place + Point{20, 30});
    }
}

// The gate for the buttons: before setMenuEnabled(true) a tap makes neither a sound nor a call.
void MyPageLayer::press(HomeButton button) {
    if (m_isMenuEnabled) {
        SoundManager::playTapSE();
        m_pressed(button);
    }
}

Node* MyPageLayer::getAllianceLock() const {
    return m_allianceLock ? m_allianceLock->getChildren().front() : nullptr;
}

void MyPageLayer::updateIsland() {
    if (m_island) {
        m_island->refresh();
    }
}

// May be called again: the second time there is no lock to remove. The pointer is emptied along
// with the removal, so getAllianceLock() answers null from then on.
void MyPageLayer::openAlliance() {
    if (m_allianceLock) {
        removeChild(std::exchange(m_allianceLock, nullptr));
    }
    m_alliance->setVisible(true);
}

// ---- the bounty and the balloons ----------------------------------------------------------------

void MyPageLayer::addBountyBoard() {
    addChild(UtilityForLayout::createSpriteFromRZLayout(HOME_ALLIANCE_BOUNTY_BOARD), Z_BOARD);
    // Read once, so a bounty that grows later is seen when the home is next built.
    std::string bounty = UserDataManager::getInstance().createUserData().getBounty();
    addChild(UtilityForLayout::createNumberFromRZLayout(
                 UtilityForKorvel::strReplaceUnitsForNumbers(bounty),
                 RZLabelAtlas::FONT_TYPE_PIRATES_ALLIANCE_BOUNTY_TOTAL, HOME_ALLIANCE_BOUNTY_LABEL),
             Z_BOARD);
}

void MyPageLayer::addBalloons() {
    const Point place = HOME_BTN_EVENTS.getPoint();
    // The balloons take turns; one alone comes again and again.
    m_beginnerBalloon = MyPageBeginnerFreeGashaBalloonLayer::create(
        {.tapped = [this] { press(HomeButton::BeginnerGacha); },
         .ended = [this] { showBalloon(m_eventBalloon, m_beginnerBalloon); }},
        kMenuPriority);
    // Both "ended" callbacks read the members when they run, not when they are made. So the
    // beginner balloon could name this one before it existed, and either may be null.
    m_eventBalloon = MyPageEventBalloonLayer::create(
        getErrandNotes(), showErrand, [this] { showBalloon(m_beginnerBalloon, m_eventBalloon); },
        kMenuPriority);
    const std::pair<MyPageBalloonLayer*, Point> places[] = {{m_beginnerBalloon, {136, 225}},
                                                            {m_eventBalloon, {131.5f, 225}}};
    for (const auto& [balloon, shift] : places) {
        if (balloon) {
            balloon->setPosition(place + shift);
            // Both wait hidden until begin() runs, or they would already play beneath the
            // announcements.
            balloon->pauseAndHide();
            addChild(balloon, Z_BUTTONS);
        }
    }
    const auto begin = [this] { showBalloon(m_beginnerBalloon, m_eventBalloon); };
    // Without announcements there is nobody to call begin() later, so it is called at once.
    if (auto* announcements = BountyAnnouncements::create(begin)) {
        addChild(announcements, Z_ANNOUNCEMENTS);
    } else {
        begin();
    }
}

// Zero means the first note, but also that there is no balloon.
size_t MyPageLayer::getErrandNote() const {
    return m_eventBalloon ? m_eventBalloon->getCurrent() : 0;
}

// Shows the first balloon, or the second if there is no first. If only the event balloon exists,
// its end calls this with null and itself; the swap makes it the first and leaves null as the
// second, so it is played again and not hidden. With two nulls nothing happens.
void MyPageLayer::showBalloon(MyPageBalloonLayer* first, MyPageBalloonLayer* second) {
    if (!first) {
        std::swap(first, second);
    }
    if (second) {
        second->pauseAndHide();
    }
    if (first) {
        first->showAndPlay();
    }
}

// ---- the marks ----------------------------------------------------------------------------------

void MyPageLayer::setMark(Mark mark, Node* node, const Point& position) {
    // The first use of a kind creates an empty entry. The old node must leave the layer before the
    // entry is overwritten, or it would stay on the screen with nothing left to remove it by.
    engine::Ref<Node>& place = m_marks[mark];
    if (place) {
        place->removeFromParent();
    }
    place = node;
    if (node) {
        node->setPosition(position);
        addChild(node, Z_MARKS);
    }
}

// One place serves two messages, and a new invitee goes before the requests: with three requests
// the badge says 3, but with an invitee as well only the exclamation mark is seen.
void MyPageLayer::updateFriendAttention(int requests) {
    const Invitations& invitations = Invitations::getInstance();
    Sprite* const friends = invitations.hasNewInvitee() ? exclamation()
                            : requests                  ? RZAttentionBadge::create(requests)
                                                        : nullptr;
    setMark(Mark::Friends, friends, badge::POP_FRIENDACCEPT_MYPAGE.getCenterPoint());
    const auto& place = badge::POP_FRIEND_INVITE_FACILITATE_MYPAGE;
    // Null is passed on purpose, as it takes away a mark that is no longer due.
    setMark(Mark::Invitation,
            invitations.hasSomethingToDo() ? Sprite::create(place.getFilename()) : nullptr,
            place.getCenterPoint());
}

void MyPageLayer::updateShopAttention() {
    setMark(Mark::Shop, hasShopNews() ? exclamation() : nullptr,
            HOME_SHOP_ATTENTION.getCenterPoint());
}

void MyPageLayer::updateAllianceChatAttention() {
    // Room changes also arrive while the alliance is locked, so the button is checked at each
    // update.
    const bool isShown = m_alliance->isVisible() && AllianceChat::getInstance().hasUnread();
    Sprite* mark = isShown ? Sprite::create(badge::ALLIANCE_CHAT_ATTENTION.getFilename()) : nullptr;
    const Rect button = HOME_BTN_ALLIANCE.getRect();
    setMark(Mark::AllianceChat, mark, {button.x + 12, button.y + button.height - 8});
    if (mark) {
        UIAnimation::buttonPushAction(mark);
    }
}

void MyPageLayer::removeCurrentEventListBadge() {
    // Without the stored time the next home screen would show the mark again on the same day.
    UtilityForKVS::setTimeToKVS(kEventsSeen, Clock::wallSeconds(), Store::Alternate);
    setMark(Mark::Events, nullptr);
}

// ---- the characters -----------------------------------------------------------------------------

void MyPageLayer::showDeck() {
    // May be called again; the former characters are then replaced.
    if (m_deck) {
        removeChild(m_deck);
    }
    m_deck = MyPageDeckLayer::create(getHomeFigures());
    addChild(m_deck, Z_CHARACTERS);
    // Comes after m_deck is set, since both touch handlers use it without asking.
    setTouchEnabled(true);
}

bool MyPageLayer::ccTouchBegan(engine::Touch* touch) {
    m_deck->checkTouchBegan(touch->getLocation());
    // Claims the touch, so that its end is reported to ccTouchEnded().
    return true;
}

void MyPageLayer::ccTouchEnded(engine::Touch* touch) {
    const float way = touch->getLocation().x - touch->getStartLocation().x;
    // Where the finger came down decides, not where it left: a touch that began at 128 or lower
    // belongs to the footer even if it ends among the characters.
    if (touch->getStartLocation().y <= kFooterTop) {
        return;
    }
    // Only the way sideways counts. Nine to either side lets the character speak, ten already
    // turns to another, and a long stroke straight up is still a tap.
    if (std::abs(way) < kSwipe) {
        m_deck->playVoice();
    } else if (way > 0) {
        m_deck->LeftSwipChangeCharacter();
    } else {
        m_deck->RightSwipChangeCharacter();
    }
}
