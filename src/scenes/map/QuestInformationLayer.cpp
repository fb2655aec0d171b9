/*
 * Shows what a quest holds in a popup and builds that popup anew whenever the page, the chosen
 * boss or the open trail levels change. The center is show(), which replaces the window and keeps
 * the new page in m_page, so that later touches can be matched with its icons. Touches come back
 * as events of the scroll view: findIcon looks up the icon, and tapped either opens a character or
 * changes m_boss or m_openTrailLevels and shows the page again. The server's answer fills
 * m_bestPlayers, and m_hasAsked decides whether the guide uses it.
 */
#include "scenes/map/QuestInformationLayer.h"

#include <algorithm>

#include "data/character/HighestForm.h"
#include "data/character/VersusForms.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"
#include "db/models/master/quest/MstQuestInformationModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/area_map.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::area_map;
using Guide = MstQuestGimmickInformationModel;

namespace {

// The scrolled page and the difficulty sign share this height: a sign 30 high leaves 270 for the
// page.
constexpr float kHeight = 300;

// For one form of a character: the whole character, with that form chosen.
CharacterVisit atHisHighest(int characterId) {
    const auto whole = VersusForms::createWhole(characterId);
    // Without a whole character the visit goes by the id that was given.
    if (!whole) {
        return CharacterVisit::highest().ofKind(characterId);
    }
    setMaxLevelParamter(*whole);
    return CharacterVisit::highest().of(*whole);
}

engine::Node* createDifficulty(int difficulty) {
    // The code is split into bytes, the lowest first. A code of -1 would give 255 three times,
    // which is white.
    const int color = QuestDataManager::getDifficultyColorCode(difficulty);
    engine::Sprite* const sign =
        UtilityForLayout::safeCreateForCCSprite(QUEST_INFO_LEVEL.getFilename());
    const engine::Size size = sign->getContentSize();
    RZLabelAtlas* const number = RZLabelAtlas::create(
        formatText(rzresource::areamap::QUEST_INFO_LEVEL_TEXT.get(), difficulty),
        RZLabelAtlas::FONT_TYPE_AREAMAP_RANK,
        {static_cast<uint8_t>(color), static_cast<uint8_t>(color >> 8),
         static_cast<uint8_t>(color >> 16)});
    UtilityForKorvel::addChildAt(sign, number, {size.width, size.height / 2}, {0, 0.5f});
    return sign;
}

}  // namespace

QuestInformationLayer* QuestInformationLayer::create(RZSceneBase& screen, const QuestInfo& quest,
                                                     std::function<void()> closed, int priority,
                                                     int trailLevel) {
    return engine::make<QuestInformationLayer>(screen, quest, std::move(closed), priority,
                                               trailLevel);
}

QuestInformationLayer* QuestInformationLayer::createForTwo(RZSceneBase& screen,
                                                           const QuestInfo& quest,
                                                           bool hasDetails) {
    const bool isOfEvent = MstCoopQuestModel::isOfEvent(quest.questId);
    const int level = isOfEvent ? MstCoopQuestModel::getTrailSelectLevel(quest.questId) : 0;
    // create already runs init, which shows the first page as for one player. The fields below
    // therefore have to be set before show() builds the guide, since it reads m_players to choose
    // the kind of page.
    QuestInformationLayer* layer = create(screen, quest, {}, TouchPriority::POPUP, level);
    layer->m_players = isOfEvent ? Players::TwoInEvent : Players::TwoOnMainQuest;
    layer->m_hasDetails = hasDetails;
    // For quests for two the server isn't asked for the best players.
    layer->m_hasAsked = true;
    layer->show(Page::Guide);
    return layer;
}

InformationPage QuestInformationLayer::createGuide() const {
    // A null pointer leaves the ranking out altogether, whereas lists that came back empty still
    // get their titles and a text.
    return m_players == Players::TwoOnMainQuest
               ? InformationPage::createGuideForTwo(m_quest, m_boss)
               : InformationPage::createGuide(
                     m_quest, m_boss,
                     m_hasAsked && m_players == Players::One ? &m_bestPlayers : nullptr,
                     m_openTrailLevels, m_note);
}

bool QuestInformationLayer::init(RZSceneBase& screen, const QuestInfo& quest,
                                 std::function<void()> closed, int priority, int trailLevel) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_quest = quest;
    if (MstAreaModel::isVoyageArea(quest.areaId)) {
        // A later setNote replaces this text. It doesn't redraw anything, so the new note appears
        // when the guide is built next.
        m_note = rzresource::areamap::INFORMATION_GUIDE_VOYAGE_ATTENTION;
    }
    m_closed = std::move(closed);
    m_priority = priority;
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    // Opens the waves for the chosen level before any guide is built. Level 15 lies in a wave for
    // 11 to 20, so 11 is stored: waves are known by their lowest level, and those that share it
    // open and close together.
    for (const Guide::Wave& wave :
         Guide::getGimmickInformationFromQuestId(quest.questId, false).waves) {
        if (wave.minTrailLevel <= trailLevel && trailLevel <= wave.maxTrailLevel) {
            m_openTrailLevels.insert(wave.minTrailLevel);
        }
    }
    // This page stays until the server has answered; the answer then turns to the guide.
    show(Page::Information);
    if (beginsWithGuide()) {
        askForBestPlayers();
    }
    UIAnimation::showPopup(m_popup);
    return true;
}

// The best players are asked for only where somebody awaits the player.
bool QuestInformationLayer::beginsWithGuide() const {
    const int area = m_quest.areaId;
    const bool isOfEvent = MstAreaModel::isMapGameQuest(area) ||
                           MstAreaModel::isVinclaBattle(area) || MstAreaModel::isTrailArea(area);
    // A voyage area needs no more than a boss. The other three kinds also need at least one wave
    // in the guide.
    return hasBosses() &&
           (MstAreaModel::isVoyageArea(area) ||
            (isOfEvent &&
             !Guide::getGimmickInformationFromQuestId(m_quest.questId, false).waves.empty()));
}

bool QuestInformationLayer::hasBosses() const {
    return !MstQuestInformationModel::getInformationFromQuestId(m_quest.questId).bosses.empty();
}

void QuestInformationLayer::show(Page page) {
    // The nodes in m_page.icons and m_view belong to the old popup. Both are replaced further
    // down, so no pointer or reference to an icon may be kept across this call.
    if (m_popup) {
        m_popup->removeFromParent();
    }
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(m_priority - 2, {300, 0});
    window->addYesButton([this] {
        SoundManager::playTapSE();
        close();
    });
    const auto createButton = [&](const rzlayout::Layout& on, const rzlayout::Layout& off,
                                  Page own) {
        // The button of the page on display is disabled, so a tap can't build the same page again.
        return RZPopupWindow::createButton(
            {.isEnabled = page != own, .imageFile = (page == own ? on : off).getFilename()},
            [this, own] {
                SoundManager::playTapSE();
                // Until one request has succeeded, each tap on the guide's button asks the server;
                // after that the stored answer is used.
                own == Page::Guide && !m_hasAsked ? askForBestPlayers() : show(own);
            });
    };
    window->addHeight(8);
    // One player without bosses gets no buttons and stays on the information page.
    if (m_players != Players::One || hasBosses()) {
        window->addTwoButtons({createButton(QUEST_INFO_CHANGE_INFO_BUTTON_ON,
                                            QUEST_INFO_CHANGE_INFO_BUTTON_OFF, Page::Information),
                               createButton(QUEST_INFO_CHANGE_GUIDE_BUTTON_ON,
                                            QUEST_INFO_CHANGE_GUIDE_BUTTON_OFF, Page::Guide)});
        window->addHeight(8);
    }
    m_isGuide = page == Page::Guide;
    m_page =
        m_isGuide ? createGuide() : InformationPage::createInformation(m_quest, m_boss, m_players);
    const bool hasDifficulty = m_quest.difficulty > 0 &&
                               !MstAreaModel::isTrailArea(m_quest.areaId) &&
                               m_players != Players::TwoInEvent;
    engine::Node* const difficulty = hasDifficulty ? createDifficulty(m_quest.difficulty) : nullptr;
    m_view = window->buildScrollView(
        m_page.content, kHeight - (difficulty ? difficulty->getContentSize().height : 0));
    // Taps on icons reach this layer through the scroll view's events, as the icons themselves
    // handle no touches.
    m_view->registerEventHandler(this);
    window->addChild(m_view);
    UtilityForList::addVerticalScrollBar(window, m_view);
    window->addHeight(static_cast<int>(m_view->getContentSize().height) + 8);
    if (difficulty) {
        window->addItem(difficulty);
    }
    UtilityForHelp::addListTitle(*window, m_quest.questTitle);
    window->resizeHeight();
    m_popup = window;
    addChild(window, 1);
}

// Without an answer the guide comes without them, and they are asked for again.
void QuestInformationLayer::askForBestPlayers() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        QuestRequests::requestEveryesCaptureCharacter(m_quest.questId, agent, done);
    };
    // While this is set, the back key leaves the layer open.
    m_isAsking = true;
    askServer(this, request,
              [this](ASYNC_RESULT result, const QuestRequests::CaptureCharacters& best) {
                  m_isAsking = false;
                  m_hasAsked = result == ASYNC_RESULT_SUCCESS;
                  m_bestPlayers = best;
                  show(Page::Guide);
              });
}

void QuestInformationLayer::scrollViewTouchBegan(engine::Touch* touch) {
    // Kept for scrollViewTouchEnded, which tells a tap from a scroll by the distance between both
    // places.
    m_touchStart = touch->getLocation();
    if (const InformationPage::Icon* const icon = findIcon(m_touchStart); icon && icon->isBoss) {
        UIAnimation::buttonPushAction(icon->node);
    }
}

const InformationPage::Icon* QuestInformationLayer::findIcon(const engine::Point& place) const {
    // A bounding box is given in the coordinates of the node's parent, so the touch is converted
    // into that space first; this takes the scrolling into account. The pointer that comes back
    // goes into m_page.icons.
    const auto icon = std::ranges::find_if(m_page.icons, [&](const InformationPage::Icon& each) {
        return each.node->getBoundingBox().contains(
            each.node->getParent()->convertToNodeSpace(place));
    });
    return icon == m_page.icons.end() ? nullptr : &*icon;
}

void QuestInformationLayer::scrollViewTouchEnded(engine::Touch* touch) {
    constexpr float kFingerTremble = 10;
    const engine::Point place = touch->getLocation();
    // From (100, 200) to (106, 208) the distance is exactly 10 and still counts as a tap; anything
    // farther is a scroll.
    const InformationPage::Icon* const icon =
        place.distance(m_touchStart) > kFingerTremble ? nullptr : findIcon(place);
    if (icon) {
        tapped(*icon);
    }
}

void QuestInformationLayer::tapped(const InformationPage::Icon& icon) {
    // A level other than 0 marks the bar of a trail level. If erase finds the level, it was open
    // and is now closed; otherwise it is opened. After showAgain the icon is gone, hence the
    // return.
    if (const int level = icon.trailLevel) {
        SoundManager::playTapSE();
        if (!m_openTrailLevels.erase(level)) {
            m_openTrailLevels.insert(level);
        }
        showAgain(Page::Guide);
        return;
    }
    if (!icon.isBoss && !m_hasDetails) {
        return;
    }
    if (!icon.isBoss) {
        SoundManager::playTapSE();
        const int id = static_cast<int>(icon.characterId);
        (icon.isHighest ? atHisHighest(id) : CharacterVisit::recommended().ofKind(id))
            .open(*m_screen);
        return;
    }
    const auto bosses = std::ranges::count_if(m_page.icons, &InformationPage::Icon::isBoss);
    // Until the first choice m_boss is 0 and the page frames its first boss. With a single boss
    // there is nothing to choose.
    if (bosses > 1 && m_boss != icon.characterId) {
        SoundManager::playTapSE();
        m_boss = icon.characterId;
        showAgain(m_isGuide ? Page::Guide : Page::Information);
    }
}

// The player goes on reading where he was.
void QuestInformationLayer::showAgain(Page page) {
    // The offset grows towards the top. At 400 of 500 the player is 100 below the top, so a new
    // page with a maximum of 700 starts at 600. If the new maximum is 60, the result of -40 is
    // raised to 0.
    const float fromTop = m_view->getMaxOffset().y - m_view->getScrollOffsetY();
    show(page);
    m_view->setScrollOffsetY(std::max(m_view->getMaxOffset().y - fromTop, 0.0f));
}

void QuestInformationLayer::close() {
    // Removing the layer may destroy it, so the callback is taken into a local variable first and
    // no member is used afterwards. A second call finds m_closed empty and doesn't report again.
    const auto closed = std::exchange(m_closed, {});
    removeFromParent();
    if (closed) {
        closed();
    }
}

void QuestInformationLayer::keyBackClicked() {
    // The key counts as handled even while the server is being asked and the layer stays.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (!m_isAsking) {
        SoundManager::playTapSE();
        close();
    }
}
