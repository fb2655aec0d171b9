/*
 * Runs the screen on which the player picks a league or an area and sets out on a voyage. Each
 * step starts the next: load asks the server, arrive judges the answer, hold loads pictures, begin
 * may turn to the opening, and build puts up the screen. From the carousel the way leads through
 * chooseArea and setSail to leaveHarbour. m_entrance tells how the player got here and decides
 * where the carousel starts and which changes are played; m_isLeaving keeps a second departure
 * from starting.
 */
#include "scenes/boardgame/BoardAreasScene.h"

#include <algorithm>

#include "data/boardgame/BoardBoosts.h"
#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/BoardVisits.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardAreaPopups.h"
#include "scenes/boardgame/BoardCarousel.h"
#include "scenes/boardgame/BoardEventMenu.h"
#include "scenes/boardgame/BoardFilms.h"
#include "scenes/boardgame/BoardLeaders.h"
#include "scenes/boardgame/BoardLeagueMenu.h"
#include "scenes/boardgame/BoardOpeningScene.h"
#include "scenes/boardgame/BoardScene.h"
#include "sound/SoundManager.h"
#include "text/mapgame_areaselect.h"
#include "ui/animation/After.h"
#include "ui/animation/TapTalk.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/NewsFirst.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
namespace place = rzlayout::mapgame_areaselect;
using namespace rzresource::mapgame_areaselect;

namespace {

// Depths on the base layer: the menu lies above the middle part, and the leaders lie one above the
// menu.
constexpr int kMiddle = 5;
constexpr int kMenu = 15;

// Somebody explains, and at one point shows a page of the help.
void teach(RZNormalScene& screen, const char* file, const std::function<void()>& done) {
    constexpr int kHelpHeight = 250;
    // showHelp has to be handed to create before the talk exists. The shared slot is filled by the
    // assignment below, and both functions look into it only when they run.
    const auto talk = std::make_shared<TapTalk*>(nullptr);
    const auto showHelp = [&screen, talk] {
        (*talk)->setPaused(true);
        showHelpPictures(screen, {"mapgame_help_01.png"}, kHelpHeight,
                         [talk] { (*talk)->setPaused(false); });
    };
    *talk = TapTalk::create(file, done, {.marks = {{"print_help", showHelp}}});
    screen.popups().add(*talk);
}

}  // namespace

// ---- the way in ----

void BoardAreasScene::initAppearance() {
    LastPlace::set([]() -> RZSceneBase* { return new BoardAreasScene; });
    MapGameSettings::setDoingAutoVoyageDoneAnim(false);
    BoardRecord& record = BoardRecord::getInstance();
    record.leaveBoard();
    // Kept apart because setSail overwrites the record; findFirst and showArea compare areas with
    // the one last played.
    m_playedArea = record.play().mapGameId;
    startFade();
    setBackground(boardEvent().getCurrentDepartureDisplayFilename());
    SoundManager::fadeOutAndPlayBGM("bgm_map_top.ogg");
    // The order matters: a board still under way comes before all else, and without an event there
    // is nothing to show. Only then does the entrance count, and AfterOpening goes straight to
    // hold without asking the server.
    if (record.exists()) {
        replaceScene(new BoardScene);
    } else if (boardEvent().getEventId() == 0) {
        goHome();
    } else if (m_entrance == Entrance::AfterOpening) {
        hold();
    } else {
        load();
    }
}

void BoardAreasScene::load() {
    const auto fetch = [](RZHttpAgent& agent, AsyncCallback done) {
        boardEvent().fetch(agent, [done](RZHttpAgent& same, ASYNC_RESULT result) {
            // The boosts are asked for only once the event has arrived. If the event fails, its
            // result goes on to done, so arrive gets to see that first failure.
            result == ASYNC_RESULT_SUCCESS ? BoardBoosts::getInstance().fetch(same, done)
                                           : done(same, result);
        });
    };
    askServer(this, fetch, [this](ASYNC_RESULT result) { arrive(result); });
}

void BoardAreasScene::arrive(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        // On failure readNewsFirst has the first say and receives load to start over with; only if
        // it declines does the player go home.
        hold();
    } else if (!readNewsFirst(*this, result, {this, &BoardAreasScene::load})) {
        goHome();
    }
}

// Loads the pictures of the characters that the screen shows.
void BoardAreasScene::hold() {
    // Must come before the pictures are chosen, as the bosses are taken from these areas, and
    // build relies on the same list later.
    m_areas = BoardAreas::ofLeague(boardEvent().getMapGameEventUserLeagueId());
    std::vector<int64_t> characters;
    if (const auto row = boardEvent().displayableEvents.current()) {
        characters.push_back(row->rewardCharacterId);
    }
    for (const BoardArea& area : m_areas) {
        if (const BoardBoss* const boss = area.lastBoss()) {
            characters.push_back(boss->characterId);
        }
    }
    std::erase_if(characters, [](int64_t id) { return id < 1; });
    loadResources(this, m_resources, RESOURCE_CHARACTERS, characters,
                  {this, &BoardAreasScene::begin});
}

void BoardAreasScene::begin() {
    // Lessons are prepared on a plain entrance only, and before anything asks whether the opening
    // is due.
    if (m_entrance == Entrance::Plain) {
        BoardVisits::prepareLessons();
    }
    // Before the player has a league no event is remembered: the opening would follow itself.
    if (m_entrance != Entrance::AfterOpening && BoardVisits::isOpeningDue()) {
        MapGameSettings::setBoostListUpdateFlag(true);
        replaceScene(new BoardOpeningScene);
        return;
    }
    // Reached only when no opening follows, so the question above is put before this visit is
    // remembered.
    BoardVisits::remember();
    build();
}

void BoardAreasScene::enterAgain(Entrance entrance) {
    // The exchange sets the flag and returns what it was, so only the first of several calls
    // replaces the scene.
    if (!std::exchange(m_isLeaving, true)) {
        replaceScene(new BoardAreasScene(entrance));
    }
}

void BoardAreasScene::keyBackClickedForScene() {
    // The back key stays dead until the screen is built, and also while leaving, during the lesson
    // or while the screen is busy.
    if (m_isBuilt && !m_isLeaving && !m_isLesson && !isBusy()) {
        SoundManager::playTapSE();
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_ADVENTURE);
    }
}

// ---- the screen ----

void BoardAreasScene::build() {
    // A repeated call must not add menu and middle a second time.
    if (std::exchange(m_isBuilt, true)) {
        return;
    }
    m_isActive = boardEvent().isEventActive();
    // The lesson needs all of this at once: a running event, no league yet but some to choose
    // from, no points, and a flag that is still set. The flag is cleared in addLeagues when a
    // league is chosen.
    m_isLesson = m_isActive && !boardEvent().isLeagueChosen() &&
                 !boardEvent().getSelectableLeagues().empty() &&
                 boardEvent().getCurrentTreasurePoint() == 0 &&
                 MapGameSettings::isTutorialFlag(MapGameSettings::TUTORIAL_FLAG_TOP);
    setCommonMenu(HEADER_MAP_GAME);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->setDayChangeChecked(true);
    // In the lesson the footer is closed, as is the back key, so that the player can't wander off
    // before choosing.
    getCommonMenu()->getFooter().setTouchable(!m_isLesson);
    m_menu = BoardEventMenu::create(
        *this,
        {.isActive = m_isActive, .isLesson = m_isLesson, .renew = {this, &BoardAreasScene::renew}});
    getBaseLayer()->addChild(m_menu, kMenu);
    m_middle = Node::create();
    getBaseLayer()->addChild(m_middle, kMiddle);
    UIAnimation::slidIn(m_middle, UIAnimation::kLocationLeft);
    const auto& expedition = BoardExpedition::getInstance();
    // Remembered as it is now, so that update can notice when the ships come home.
    m_areShipsAway = expedition.isUnderWay();
    // The first case that fits wins: the leaders after the event, a mere label while an expedition
    // is away or done, then the choice of a league, and the areas last. So no area can be chosen
    // during an expedition.
    if (!m_isActive) {
        getBaseLayer()->addChild(BoardLeaders::create(), kMenu + 1);
    } else if (m_areShipsAway || expedition.isDone()) {
        const Point corner = place::ENDED_RANKING_LAYER_BASE.getPoint();
        Sprite* const frame =
            UtilityForLayout::safeCreateForCCSprite(place::ENDED_INFO_FRAME.getFilename());
        // The frame's place is given within the ranking layer, which isn't there, so that layer's
        // corner is added. The label below is placed within the frame itself.
        frame->setPosition(corner + place::ENDED_INFO_FRAME.getCenterPoint(
                                        place::ENDED_RANKING_LAYER_BASE.getRect().size()));
        m_middle->addChild(frame);
        Sprite* const label =
            UtilityForLayout::safeCreateForCCSprite(place::DOING_AUTO_VOYAGE_LABEL.getFilename());
        label->setPosition(place::DOING_AUTO_VOYAGE_LABEL.getPoint());
        frame->addChild(label);
    } else if (!boardEvent().isLeagueChosen()) {
        addLeagues();
    } else {
        addAreas();
    }
    scheduleUpdate();
}

// The event may end, or the ships come home, while the player looks at this.
void BoardAreasScene::update(float) {
    const bool areShipsBack = m_areShipsAway && !BoardExpedition::getInstance().isUnderWay();
    // A busy screen only puts this off, as the condition is worked out anew in each update. A
    // screen built after the end of the event never renews itself here.
    if (m_isActive && !isBusy() && (!boardEvent().isEventActive() || areShipsBack)) {
        renew();
    }
}

void BoardAreasScene::addLeagues() {
    // Without areas there is no island to read, and 1 is taken.
    const int island = m_areas.empty() ? 1 : m_areas.front().row.islandId.value();
    const auto chosen = [this] {
        // With the flag cleared the next screen doesn't begin the lesson again; AfterLesson lets
        // addAreas give the second talk instead.
        MapGameSettings::setTutorialFlag(MapGameSettings::TUTORIAL_FLAG_TOP, false);
        enterAgain(m_isLesson ? Entrance::AfterLesson : Entrance::Plain);
    };
    m_middle->addChild(BoardLeagueMenu::create(*this, island, chosen));
    if (m_isLesson) {
        teach(*this, "mapgame_tutorial_0001_anim.ssd", [] {});
    }
}

// ---- areas ----

size_t BoardAreasScene::indexOf(int area) const {
    // An area that isn't in the list gives m_areas.size(), so callers compare with that before
    // they use the index.
    return static_cast<size_t>(std::ranges::find(m_areas, area, &BoardArea::id) - m_areas.begin());
}

// Picks the area to start with: one just opened, then the one just played if something about it is
// still to be seen or done, then the first open one not yet cleared. It also sets m_unlocking and
// m_hasLapChanged, so it must run before showArea.
size_t BoardAreasScene::findFirst() {
    const BoardPlay& last = BoardRecord::getInstance().play();
    if (m_entrance == Entrance::AfterClear) {
        for (const int id : last.lockedBefore) {
            // If several areas have opened, the last in the list wins: with 3 and 4 both open now,
            // m_unlocking ends as 4.
            if (indexOf(id) < m_areas.size() && BoardAreas::isOpen(id)) {
                m_unlocking = id;
            }
        }
        if (m_unlocking != 0) {
            return indexOf(m_unlocking);
        }
    }
    const size_t played = indexOf(m_playedArea);
    const bool isBack = m_entrance == Entrance::AfterClear || m_entrance == Entrance::AfterGivingUp;
    if (isBack && played < m_areas.size()) {
        const int lap = boardEvent().getLapLevel(m_playedArea);
        // Both laps must be above 0 to be compared: 2 before and 3 now is a change, 0 before and 1
        // now is not.
        m_hasLapChanged = lap > 0 && last.lapLevel > 0 && lap != last.lapLevel;
        if (m_hasLapChanged || m_entrance == Entrance::AfterGivingUp ||
            !BoardAreas::isCleared(m_playedArea)) {
            return played;
        }
    }
    size_t lastCleared = 0;
    for (size_t i = 0; i < m_areas.size(); ++i) {
        const int id = m_areas[i].id();
        if (BoardAreas::isOpen(id)) {
            if (!BoardAreas::isCleared(id)) {
                return i;
            }
            lastCleared = i;
        }
    }
    // Reached when no open area is left to clear. With two cleared areas and a locked third,
    // lastCleared is 1; after a clear the area just played comes before that. If none is open, the
    // result is 0.
    return m_entrance == Entrance::AfterClear && played < m_areas.size() ? played : lastCleared;
}

void BoardAreasScene::addAreas() {
    if (m_areas.empty()) {
        return;
    }
    m_middle->addChild(UtilityForLayout::createSpriteFromRZLayout(place::SELECTINFO_LAYER_FRAME));
    Sprite* const league = UtilityForLayout::safeCreateForCCSprite(formatText(
        place::FIXED_LEAGUE_NAME.getFilename(), boardEvent().getMapGameEventUserLeagueNumber()));
    league->setAnchorPoint({0.5f, 1});
    league->setPosition(place::FIXED_LEAGUE_NAME.getPoint());
    m_middle->addChild(league, 4);

    const size_t first = findFirst();
    std::vector<BoardCarousel::Entry> entries;
    for (const BoardArea& area : m_areas) {
        // An area just opened already counts as open here; its locked look comes from the plate
        // and the chain.
        entries.push_back(
            {.island = area.row.islandId, .isLocked = !BoardAreas::isOpen(area.id())});
    }
    m_carousel = BoardCarousel::create(entries, first,
                                       {.turned = [this](size_t index) { showArea(index); },
                                        .tapped = [this](size_t index) { chooseArea(index); }});
    m_middle->addChild(m_carousel, 3);
    // The first plate is put up here, not left to the carousel's turned.
    showArea(first);
    if (m_unlocking != 0) {
        unlock(first);
    }
    if (m_entrance == Entrance::AfterLesson && boardEvent().getCurrentTreasurePoint() == 0) {
        teach(*this, "mapgame_tutorial_0001_b_anim.ssd", [] {});
    }
}

// Whoever has opened an area sees its chain fall; until then it looks locked.
void BoardAreasScene::unlock(size_t index) {
    constexpr float kArrival = 1;
    // Turning would call showArea for another area while the chain still hangs here. Taps are
    // refused in chooseArea as long as m_unlocking is set.
    m_carousel->setTurnable(false);
    const auto open = [this, index] {
        // Must be cleared before showArea, or the new plate would be drawn as locked once more.
        m_unlocking = 0;
        m_carousel->setTurnable(true);
        showArea(index);
    };
    RZSSPlayer* const chain = BoardFilms::play(m_middle, "mapgame_restriction_cancell_anim.ssd",
                                               place::LIST.getPoint(), open);
    if (!chain) {
        return;
    }
    // The chain is put up at once but held still, so the area looks locked for a second before it
    // falls.
    chain->pause();
    const auto play = [chain] { chain->play(); };
    after(m_middle, kArrival, play);
}

void BoardAreasScene::showArea(size_t index) {
    constexpr float kFade = 0.3f;
    if (m_plate) {
        // The old plate removes itself after fading. Its pointer is copied, since m_plate already
        // means the new plate by then.
        UIAnimation::fadeOutAll(
            m_plate, engine::Call::create([old = m_plate] { old->removeFromParent(); }), kFade);
    }
    const BoardArea& area = m_areas.at(index);
    BoardAreaPopups::PlateChanges changes{.isUnlocking = area.id() == m_unlocking};
    // What the last voyage has changed is shown as it was, and then changes before his eyes, once.
    if (area.id() == m_playedArea && m_entrance >= Entrance::AfterClear) {
        // Both old values are used up on reading: the flag turns false and the count -1. Turning
        // away and back thus gives createPlate nothing to play. The test above relies on the order
        // in which Entrance declares its values.
        BoardPlay& last = BoardRecord::getInstance().play();
        changes.oldLap = std::exchange(m_hasLapChanged, false) ? last.lapLevel : 0;
        changes.oldBonus = {std::exchange(last.bonusCount, -1), last.isSuperBonus};
    }
    m_plate = BoardAreaPopups::createPlate(area, changes);
    m_middle->addChild(m_plate, 1);
    UIAnimation::fadeInAll(m_plate, nullptr, kFade);
}

void BoardAreasScene::chooseArea(size_t index) {
    if (m_unlocking != 0 || m_isLeaving) {
        return;
    }
    const BoardArea& area = m_areas.at(index);
    SoundManager::playTapSE();
    if (!BoardAreas::isOpen(area.id())) {
        popups().showNotice(LOCK_ATTENTION);
        return;
    }
    const auto comeBack = [] { return new BoardAreasScene(Entrance::AfterOpening); };
    // If the player is sent off to make room, the flag stays set and no popup follows. He returns
    // by AfterOpening, and so without a new request to the server.
    m_isLeaving = leaveForRoom(*this, {BoxRules::voyage, comeBack});
    if (!m_isLeaving) {
        BoardAreaPopups::showWhatAwaits(*this, area, [this, area] { setSail(area); });
    }
}

void BoardAreasScene::setSail(const BoardArea& area) {
    // Only the first yes counts; another would overwrite the record and start the films again.
    if (std::exchange(m_isLeaving, true)) {
        return;
    }
    const auto bonus = boardEvent().getBonusVoyages(area.id());
    // Holds the state before the voyage, for comparison on return. If 3 bonus voyages are noted
    // here and 2 remain afterwards, showArea has the 3 turn into the 2.
    BoardPlay play{.lapLevel = boardEvent().getLapLevel(area.id()),
                   .pointFactor = static_cast<float>(area.row.treasurePointCoefficient.value()),
                   .attackFactor = static_cast<float>(area.row.enemyAttackCoefficient.value()),
                   .staminaFactor = area.row.enemyStaminaCoefficient,
                   .mapGameId = area.id(),
                   .bonusCount = bonus.count,
                   .isSuperBonus = bonus.isSuper};
    for (const BoardArea& other : m_areas) {
        // Whichever of these is open after the voyage gets its falling chain from findFirst and
        // unlock.
        if (!BoardAreas::isOpen(other.id())) {
            play.lockedBefore.push_back(other.id());
        }
    }
    // The record has to be complete before leaveHarbour, whose films end in BoardScene.
    BoardRecord::getInstance().play() = std::move(play);
    leaveHarbour();
}

void BoardAreasScene::leaveHarbour() {
    const auto row = boardEvent().displayableEvents.current();
    const Point middle = UtilityForKorvel::getGameWindowCenter();
    SoundManager::stopBGM();
    m_menu->slideOut();
    UIAnimation::slidOut(m_middle, UIAnimation::kLocationBottom);
    auto* const films = RZTouchStopLayer::createBlackTouchStopLayer(TouchPriority::POPUP);
    popups().add(films);
    // The transition plays first, and its end starts the departure, whose end opens the board.
    // Both films lie on the same layer, and row is copied because this runs after the function has
    // returned.
    const auto depart = [this, films, middle, row] {
        BoardFilms::play(films, row ? row->departureSsdFileName.value() : "", middle,
                         [this] { replaceScene(new BoardScene); });
    };
    BoardFilms::play(films, row ? row->departureTransitionSsdFileName.value() : "", middle, depart);
}
