/*
 * Shows who helped in the finished quest and lets the player repeat it or leave. If an extra quest
 * follows, an ambush film runs first and a tap builds the popup; otherwise the popup comes at
 * once. Both buttons end in requestFriend, which sends a ticked friend request before the way on
 * is taken: a retry checks the stamina before that, an exit asks for a shop offer after it. The
 * flag m_isWaiting guards these ways: it is set when the popup stands, cleared when a way is taken
 * and set again if the request fails.
 */
#include "scenes/questresult/HelperResultScene.h"

#include "data/social/FriendRequests.h"
#include "data/social/KnownPlayers.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserStaminaChecker.h"
#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/questresult/QuestRetry.h"
#include "scenes/questresult/ShopOffer.h"
#include "scenes/questresult/ShopOfferPopup.h"
#include "scenes/questresult/WayOn.h"
#include "scenes/shop/GoodsWindow.h"
#include "sound/SoundManager.h"
#include "text/helper_result.h"
#include "text/tutorial_helperResult.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/questresult.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UserProfileLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/social/FriendRow.h"
#include "ui/stamina/StaminaOffer.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::helper_result;
using engine::Node;

namespace {

constexpr engine::Size kPopupSize{303, 240};
constexpr engine::Point kPopupPlace{160, 220};
constexpr int kOfferPriority = TouchPriority::POPUP;
constexpr int kLimitOfFriendPoints = 20'000;
constexpr auto kSmall = FontCodes::FONT_PATTERN_10;

// The rate fills two places of the text, and the last word tells whether this rate was the one in
// force. With a rate of 3 in the reply, the line for 3 reads as enabled and the line for 2 as
// disabled; with the default of 1 both are disabled.
std::string multiplierText(int rate) {
    return formatText(STAMINA_REWARDS.get(), rate, rate,
                      questResult().increasedStaminaRate == rate ? ENABLED.get() : DISABLED.get());
}

// The first quest to which the player has taken somebody whom he chose.
bool isFirstWithHelper() {
    constexpr int kArea = 1;
    constexpr int kQuest = 4;
    const FinishedQuest& quest = QuestResultParameter::getInstance().quest();
    // Only the first clear counts, so playing this quest again doesn't bring the lesson back.
    return questResult().isQuestInitialClear && quest.areaId == kArea && quest.questId == kQuest;
}

void explainFriends(engine::Node& screen, bool isFriend) {
    using namespace rzresource::tutorial_helperResult;
    // A full friend list matters only for a helper who isn't a friend yet, because friendship is
    // looked at first. The choice changes the opening words; the pages after it are the same for
    // everybody.
    const bool isFull = UserDataManager::getInstance().createUserData().isMaxFriend();
    Lesson::show(screen, {{.words = {isFriend ? HELPER_FRIEND
                                     : isFull ? HELPER_FRIEND_MAX
                                              : HELPER_ADVENTURERS}},
                          {.words = {HELPER_FRIENDSKILL_02}},
                          {.film = LessonFilm{.file = HELPER_FRIENDSKILL_OTHER_01.get()}},
                          {.film = LessonFilm{.file = HELPER_FRIENDSKILL_OTHER_02.get()}},
                          {.words = {HELPER_FRIENDSKILL_END}}});
}

}  // namespace

void HelperResultScene::initLogic() {
    setTouchEnabled(true);
    setCommonMenu(QuestResultParameter::getInstance().kind().header);
    getCommonMenu()->getFooter().setVisible(false);
    engine::Sprite* background =
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::questresult::BACKGROUND);
    getBaseLayer()->addChild(background);
    // Without a helper m_helper stays empty, and build leaves out the request box and the helper's
    // row.
    if (questResult().helper) {
        m_helper = FriendRequests::readPlayer(questResult().helper, questResult().isHelperFellow,
                                              questResult().supportPoint);
        // The player can be his own helper. Then there is no request box, no profile to open and
        // no lesson about friends.
        m_isOwn = m_helper->userId == UserDataManager::getUserId();
        if (m_isOwn) {
            KnownPlayers::hideOwner(*m_helper);
        }
    }
    // Has to be known before build, which enables the retry button and chooses the texts by it. An
    // empty text means that nothing stands in the way.
    m_obstacle = QuestRetry::findObstacle(m_isResumed);
    scheduleUpdate();
    if (questResult().extraQuestId != -1) {
        showAmbush();
    } else {
        build();
    }
}

void HelperResultScene::update(float) {
    // The tap is taken in each frame, even before the film has reached its tag. A tap reported too
    // early is thus dropped here and doesn't end the film later.
    const bool isTapped = m_tap.take();
    if (isTapped && m_isAmbushSeen) {
        // Cleared first so that the popup is built once; after this m_ambush is no longer used.
        m_isAmbushSeen = false;
        m_ambush->removeFromParent();
        build();
    }
}

// ---- the ambush ---------------------------------------------------------------------------------

void HelperResultScene::showAmbush() {
    // The tag's callback is what makes a tap count. Without the film or its tag the player could
    // not get past the ambush, so the popup is built at once.
    RZSSPlayer* ambush = RZSSPlayer::create("extra_start_anime_enemy_appear.ssd", 1);
    if (!ambush || ambush->getFrameNoOfTag("ui_start") < 0) {
        build();
        return;
    }
    m_ambush = ambush;
    ambush->setPosition(UtilityForKorvel::getGameWindowCenter());
    ambush->setCallbackWithTag("ui_start", [this](Node*) { m_isAmbushSeen = true; });
    getBaseLayer()->addChild(ambush);
}

void HelperResultScene::askToSkipAmbush() {
    // The scene is still waiting for the player while this question is open, so "no" has nothing
    // to restore.
    popups().show({.rows = {QUEST_RETRY_CHALLENG_AMBUSH, QUEST_RETRY_CHALLENG_AMBUSH_DISCLAIMER},
                   .buttons = {Popup::yes([this] { checkStamina(); }), Popup::no()}});
}

// ---- the popup ----------------------------------------------------------------------------------

void HelperResultScene::build() {
    // The parts are added one after the other and the popup grows with them, so resizeHeight has
    // to follow the last of them.
    m_popup = RZPopupWindow::createDecorationPopup(kPopupSize, {14, 12, 5, 242}, {79, 65, 28, 242});
    m_popup->addHeight(RZPopupWindow::MARGIN);
    addButtons(*m_popup);
    addRetryTexts(*m_popup);
    m_popup->addHeight(RZPopupWindow::MARGIN);
    if (m_helper) {
        addRequestBox(*m_popup);
        addHelper(*m_popup);
    }
    m_popup->resizeHeight();
    m_popup->setPosition(kPopupPlace);
    getBaseLayer()->addChild(m_popup);
    startFade();
    UIAnimation::slidIn(m_popup);
    // Until here the back key and touches on the helper's icon do nothing, which also holds during
    // the ambush film.
    m_isWaiting = m_isBackKeyEnabled = true;
    if (m_helper && !m_isOwn && isFirstWithHelper()) {
        explainFriends(*this, m_helper->isFriend());
    }
}

void HelperResultScene::addButtons(RZPopupWindow& popup) {
    RZCommonButton* again = RZPopupWindow::createButton(QUEST_RETRY_BUTTON, [this] { retry(); });
    again->setEnabled(m_obstacle.empty());
    RZCommonButton* exitButton = RZPopupWindow::createButton(EXIT_BUTTON, [this] { exit(); });
    // With an extra quest the exit button gets another text and an effect, but its handler is the
    // same. If the effect can't be loaded the button works without it.
    if (questResult().extraQuestId != -1) {
        exitButton->changeButtonText(AMBUSH);
        if (RZSSPlayer* effect = RZSSPlayer::create("extra_stage_button_effect_anim.ssd", 0)) {
            const engine::Size& size = exitButton->getContentSize();
            // Slightly off the middle: on a button of 100 by 40 the effect sits at 45, 23.
            effect->setPosition({size.width / 2 - 5, size.height / 2 + 3});
            exitButton->addChild(effect);
        }
    }
    popup.addTwoButtons({again, exitButton});
}

void HelperResultScene::addRetryTexts(RZPopupWindow& popup) {
    constexpr int kGap = 8;
    popup.addHeight(RZPopupWindow::MARGIN);
    const auto add = [&popup](const std::string& text) {
        popup.addTextArea(text, RZPopupWindow::FONT_COLOR_NORMAL, kSmall);
    };
    // An obstacle replaces the four lines about rates, stamina and the kind of quest, as they
    // would describe a retry that isn't possible.
    if (!m_obstacle.empty()) {
        add(m_obstacle);
        return;
    }
    const std::string texts[] = {
        multiplierText(3), multiplierText(2),
        formatText(rzresource::helper_result::STAMINA.get(), QuestRetry::getStamina()),
        QuestResultParameter::getInstance().kind().retryText};
    for (const std::string& text : texts) {
        popup.addHeight(kGap);
        add(text);
    }
}

void HelperResultScene::addRequestBox(RZPopupWindow& popup) {
    if (m_isOwn || m_helper->isFriend()) {
        return;
    }
    // With a full friend list a red notice takes the place of the checkbox. m_requestTick stays
    // null, which isRequestWanted reads as no request.
    if (UserDataManager::getInstance().createUserData().isMaxFriend()) {
        popup.addHeight(RZPopupWindow::MARGIN);
        popup.addLabel(FRIEND_MAX, RZPopupWindow::FONT_COLOR_RED, kSmall);
        popup.addHeight(RZPopupWindow::MARGIN);
        return;
    }
    // The visibility of the tick is the only record of the player's wish: the callback flips it
    // and isRequestWanted reads it. The callback uses m_requestTick on a tap, so the member may be
    // set after the menu is made.
    RZMenu* box = UtilityForLayout::createCheckboxMenu(
        1, {"common_checkbox_bg.png", "common_checkbox_check.png", true},
        [this] { m_requestTick->setVisible(!m_requestTick->isVisible()); });
    m_requestTick = static_cast<Node*>(box->getChildren().front()->getUserObject());
    Node* row = Node::create();
    row->addChild(box);
    row->addChild(RZLabelTTF::createNormalFont(SEND_FRIEND_REQUEST, kSmall));
    UtilityForLayout::alignChildren(row, {1, 0}, {0.5f, 0.5f}, 5);
    popup.addItem(row);
    popup.addHeight(RZPopupWindow::MARGIN);
    popup.addLabel(NOT_YOUR_FRIEND, RZPopupWindow::FONT_COLOR_NORMAL, kSmall);
    popup.addHeight(RZPopupWindow::MARGIN);
}

void HelperResultScene::addHelper(RZPopupWindow& popup) {
    const int points = UserDataManager::getInstance().createUserData().getFriendPoint();
    popup.addLabel(formatText("%s%d/%d", CURRENT_FRIEND_POINT.get(), points, kLimitOfFriendPoints),
                   RZPopupWindow::FONT_COLOR_NORMAL, kSmall);
    popup.addHeight(RZPopupWindow::MARGIN);
    if (m_helper->isFirstTakeAlong) {
        popup.addColorLabel(m_helper->isFriend() ? GET_FRIEND_POINT_FRIEND : GET_5_FRIEND_POINT,
                            kSmall);
        popup.addHeight(RZPopupWindow::MARGIN);
    }
    // Kept because ccTouchesBegan asks the row whether a touch hit the icon.
    m_row = FriendRow::createForHelper(*m_helper);
    popup.addItem(m_row);
    popup.addHeight(2 * RZPopupWindow::MARGIN);
    const bool isCoop = QuestResultParameter::getInstance().isMultiQuest();
    // The order decides: the player himself comes before a partner in coop, and that before
    // friendship. A friend who took part in a coop quest therefore gets the coop text.
    if (m_isOwn) {
        popup.addLabel(CLEAR_UP_FRIEND_POINT);
    } else if (isCoop) {
        popup.addTextArea(MULTI_COOP_USER_TITLE);
    } else if (m_helper->isFriend()) {
        popup.addLabel(HELPED_FRIEND, RZPopupWindow::FONT_COLOR_NORMAL, kSmall);
        popup.addHeight(RZPopupWindow::MARGIN);
        popup.addLabel(CLEAR_UP_FRIEND_POINT);
    } else {
        popup.addLabel(HELPED_PLAYER);
    }
    popup.addHeight(RZPopupWindow::MARGIN);
}

void HelperResultScene::ccTouchesBegan(const engine::TouchSet& touches) {
    m_tap.began(touches);
    // m_row is null when nobody came along. The profile opens as the touch begins, not when it
    // ends.
    if (m_isWaiting && !m_isOwn && m_row && m_row->isOnIcon(touches.front()->getLocation())) {
        showProfile();
    }
}

// ---- the ways on --------------------------------------------------------------------------------

void HelperResultScene::retry() {
    SoundManager::playTapSE();
    if (!m_isWaiting) {
        return;
    }
    // A retry leaves the extra quest behind, so the player has to agree first.
    if (questResult().extraQuestId != -1) {
        askToSkipAmbush();
    } else {
        checkStamina();
    }
}

void HelperResultScene::checkStamina() {
    const int needed = QuestRetry::getStamina();
    // After a recovery the whole check runs again, so the offer returns if the stamina still isn't
    // enough. m_isWaiting is untouched up to here, which is why cancelling needs no work. The
    // friend request goes out only once the stamina suffices.
    if (!UserStaminaChecker().check(needed)) {
        StaminaOffer::show(*this, *getCommonMenu(), needed,
                           {.recovered = [this] { checkStamina(); }, .cancelled = [] {}});
        return;
    }
    requestFriend([this] { leaveFor(QuestRetry::createScene); });
}

void HelperResultScene::exit() {
    SoundManager::playTapSE();
    // requestFriend clears the flag at once, so a second tap makes the sound but doesn't start
    // another exit.
    if (m_isWaiting) {
        requestFriend([this] { askForOffer(); });
    }
}

void HelperResultScene::askForOffer() {
    const auto leave = [this] { leaveFor(createSceneAfterQuest); };
    const auto answer = [this, leave](const std::optional<ShopOffer>& offer) {
        if (!offer) {
            leave();
            return;
        }
        const auto goToShop = [this, leave] {
            // The way out is stored before the shop is pushed, and callbackFromPopScene takes it
            // when the player returns. If the push fails there is no return, so the callback is
            // called by hand; otherwise the player would be stuck here.
            m_offerClosed = leave;
            if (!pushScene(ScreenEntries::jewelShop.create({}))) {
                callbackFromPopScene();
            }
        };
        getCommonMenu()->addLayerAboveHeaderMenu(ShopOfferPopup::create(
            *offer, kOfferPriority,
            {goToShop, leave, [this](const ShopGift& gift) { openGift(*this, gift); }}));
    };
    askServer(this, ShopOffer::ask, answer);
}

void HelperResultScene::callbackFromPopScene() {
    // The member is emptied before the call, so the scene is left once, and a return without a
    // stored way does nothing.
    if (const auto closed = std::exchange(m_offerClosed, {})) {
        closed();
    }
}

bool HelperResultScene::isRequestWanted() const {
    return m_requestTick && m_requestTick->isVisible();
}

void HelperResultScene::requestFriend(std::function<void()> then) {
    // Buttons and back key are blocked from here on. Without a wanted request "then" runs
    // immediately, within this call.
    m_isWaiting = false;
    if (!isRequestWanted()) {
        then();
        return;
    }
    const auto request = [this](RZHttpAgent& agent, auto done) {
        // m_helper is certain to be set here: a tick exists only if addRequestBox ran, and build
        // calls that only with a helper.
        FriendRequests::fellowRequest(m_helper->userId, FELLOW_REQUEST_AFTER_QUEST, agent, done);
    };
    askServer(this, request, [this, then = std::move(then)](ASYNC_RESULT answer) {
        // The tick goes whatever the answer is. After a failure the player stays on the screen,
        // and his next press goes on without a request unless he ticks the box again.
        m_requestTick->setVisible(false);
        if (answer == ASYNC_RESULT_SUCCESS) {
            then();
        } else {
            m_isWaiting = true;
        }
    });
}

void HelperResultScene::leaveFor(std::function<RZSceneBase*()> create) {
    m_isWaiting = false;
    UIAnimation::slidOut(m_popup, UIAnimation::kLocationRight);
    // The next scene is made only when the fade has ended, which is why a function is passed and
    // not a finished scene.
    endFade([this, create = std::move(create)] { topScene(create()); });
}

void HelperResultScene::backButtonPressed() {
    if (m_isWaiting) {
        // The back key leaves without a friend request, even if the box was ticked.
        if (m_requestTick) {
            m_requestTick->setVisible(false);
        }
        exit();
    }
}

void HelperResultScene::showProfile() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        popups().add(UserProfileLayer::create(m_helper->userCode, TouchPriority::POPUP));
    }
}
