/*
 * Builds the footer's adventure panel and decides, from what is running, unlocked or saved, where
 * a press leads. init puts in the fixed buttons and then the ring of keys; willOpen and hasOpened
 * later work on the keys that addKeys stored. A tap in the ring comes back as an index into
 * m_keys, goes to pressKey, and from there to a lock notice or to the key's goal. The order of
 * m_keys must match the values of AdventureKey::KIND, since a kind also serves as an index.
 */
#include "scenes/home/AdventureMenuLayer.h"

#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/quest/QuestDataManager.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/trail/TrailGuides.h"
#include "data/trail/TrailTop.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/trail/MstTrailEventModel.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "scenes/home/AdventureKey.h"
#include "scenes/home/AdventurePagerView.h"
#include "scenes/home/EventTimePlate.h"
#include "scenes/map/AreaMapScene.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/FooterMenu.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/frame/RunningAdventures.h"
#include "ui/layout/adventure_menu.h"
#include "ui/popup/ContentOpeningLayer.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::adventure_menu;
using Unlock = MstUnlockLevelModel;

namespace {

// The mask is drawn over the window, the buttons and the keys. Balloons, effects and the time
// plate go above it, so it can't hide them.
enum ZOrder { Z_WINDOW, Z_BUTTONS, Z_KEYS, Z_MASK, Z_DECORATIONS };
constexpr engine::Point kKeysPlace{160, 168};

// The key that stands in front at first.
AdventureKey::KIND mostInteresting() {
    using namespace RunningAdventures;
    // Several may run at once, so this order is their rank: with a board game and a raid but no
    // co-op, the board game's key comes to the front. With nothing running it is the co-op key
    // again.
    return hasCoop()        ? AdventureKey::MULTI_BATTLE
           : hasBoardGame() ? AdventureKey::MAP_GAME
           : hasRaid()      ? AdventureKey::VINCLA_BATTLE
                            : AdventureKey::MULTI_BATTLE;
}

// The voyage that the notices announce; 0 for none.
int findNewVoyageArea() {
    // The first notice that fits wins, in the order they are given. An announced area that isn't
    // open yet is passed over, so that no balloon promises it.
    for (const AppInformationModel& notice : AppInformationModel::getAppInformations()) {
        const int areaId = notice.areaId;
        if (notice.category == 0 && MstAreaModel::isVoyageArea(areaId) &&
            QuestDataManager::isOpenArea(areaId)) {
            return areaId;
        }
    }
    return 0;
}

bool hasCampaign(const MstTrailEventModel& event) {
    // The event names its errand groups as a JSON list of ids; one group available at this moment
    // is enough.
    return !MstErrandGroupModel::getAvailableModelsOf(
                rizud::alt_json::readIds(event.campaignErrandGroupIdsJson.value()),
                Clock::wallSeconds())
                .empty();
}

// Without a world map the story goes on where the player has come to.
int findNewestIsland() {
    // The highest id counts as the newest. With open story areas 3 and 5 and a closed 7, all above
    // the default, the result is 5; with none open above the default, the default stays.
    int newest = MapGoal::DEFAULT_AREA_ID;
    for (const MstAreaModel& area : MstAreaModel::getAllNormalArea()) {
        const int id = area.areaId;
        if (MstAreaModel::isStoryArea(id) && id > newest && QuestDataManager::isOpenArea(id)) {
            newest = id;
        }
    }
    return newest;
}

// When a raid is over, its tickets and then its proofs still buy something.
WayOut findRaidWay() {
    const auto& raids = VinclaBattleEventDataManager::getInstance();
    return raids.isEventActive()               ? WayOut::AllianceRaid
           : raids.displayableEvents.current() ? WayOut::RaidBoxes
                                               : WayOut::RaidStore;
}

}  // namespace

FooterOverlay* AdventureMenuLayer::create(FooterMenu& footer) {
    return engine::make<AdventureMenuLayer>(footer);
}

bool AdventureMenuLayer::init(FooterMenu& footer) {
    if (!FooterPanel::init(FOOTER_OVERLAY_ADVENTURE, footer)) {
        return false;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(BASE_WINDOW), Z_WINDOW);
    addStory();
    addEvents();
    addTrail();
    addKeys();
    addChild(UtilityForLayout::createSpriteFromRZLayout(BASE_WINDOW_MASK), Z_MASK);
    addCloseButton(CLOSE)->setZOrder(Z_BUTTONS);
    return true;
}

void AdventureMenuLayer::addBalloon(const rzlayout::Layout& layout) {
    engine::Sprite* balloon = UtilityForLayout::createSpriteFromRZLayout(layout);
    balloon->setScale(0.9f);
    UIAnimation::keepBobbing(balloon);
    addChild(balloon, Z_DECORATIONS);
}

void AdventureMenuLayer::openMap(int areaId) {
    // The cast gives null in a scene that is no area map. On the very map asked for, closing the
    // overlay is enough; from another area's map the player still has to leave.
    const auto* map = dynamic_cast<const AreaMapScene*>(&getFooter().getScene());
    if (map && map->getAreaId() == areaId) {
        getFooter().getOverlays().close();
    } else {
        leave(WayOut::QuestMap, {.areaId = areaId});
    }
}

// ---- always there -------------------------------------------------------------------------------

void AdventureMenuLayer::addStory() {
    const auto go = [this] {
        // The press is what marks the voyage as seen, so its balloon stays away when the menu is
        // next built. A press at the world map itself marks nothing. The id is read at the press,
        // as it is set only further down.
        if (m_newVoyageAreaId != 0 && !isAt(WayOut::WorldMap)) {
            UserConditionModel::setShowedNewVoyageAreaId(m_newVoyageAreaId);
        }
        ScreenEntries::worldMap.isThere() ? goTo(WayOut::WorldMap) : openMap(findNewestIsland());
    };
    m_story = addButton(MAIN_STORY_BUTTON, go);
    m_story->setZOrder(Z_BUTTONS);
    // While voyages are locked the id stays 0, which turns off both the balloon here and the
    // record made at the press.
    if (TutorialContentLockUtility::isUnlockContentCategory(Unlock::UNLOCK_CATEGORY_VOYAGE)) {
        m_newVoyageAreaId = findNewVoyageArea();
        if (m_newVoyageAreaId != 0 &&
            m_newVoyageAreaId != UserConditionModel::getShowedNewVoyageAreaId()) {
            addBalloon(STORY_VOYAGE_OPEN);
        }
    }
}

engine::Node* AdventureMenuLayer::getStoryButton() const {
    // m_story is the menu around the button; the button itself is its first child.
    return m_story->getChildren().front();
}

void AdventureMenuLayer::addEvents() {
    addButton(EVENT_BUTTON, [this] {
        openMap(MstAreaModel::SPECIAL_AREA_ID);
    })->setZOrder(Z_BUTTONS);
    if (QuestDataManager::hasHeldBattleRoyal()) {
        addBalloon(EVENT_IN_SESSION_BALLOON);
    }
}

void AdventureMenuLayer::addTrail() {
    addWay(TRAIL_BUTTON, WayOut::Trail)->setZOrder(Z_BUTTONS);
    const bool isInLesson = TrailGuides::getInstance().isInLesson;
    const auto event = MstTrailEventModel::createNormalModelByTime(Clock::wallSeconds());
    // A lesson shows the effect with or without an event; otherwise it takes a running event and
    // some stamina left.
    if (isInLesson || (event && TrailTop::getInstance().stamina > 0)) {
        if (RZSSPlayer* effect = RZSSPlayer::create(TRAIL_IN_SESSION_EFFECT.getFilename(), 0)) {
            effect->setPosition(TRAIL_IN_SESSION_EFFECT.getCenterPoint());
            addChild(effect, Z_DECORATIONS);
        }
    }
    // The lesson's balloon stands in for the event's time plate and campaign balloon, hence the
    // early return.
    if (isInLesson) {
        addBalloon(TRAIL_IN_TUTEE_BALLOON);
        return;
    }
    if (!event) {
        return;
    }
    addChild(createEventTimePlate(TRAILLIMIT_BG,
                                  {.running = EventTimes::Period{event->startAt->timeStamp(),
                                                                 event->endAt->timeStamp()}}),
             Z_DECORATIONS);
    if (hasCampaign(*event)) {
        addBalloon(TRAIL_IN_MISSION_BALLOON);
    }
}

// ---- the keys -----------------------------------------------------------------------------------

void AdventureMenuLayer::addKeys() {
    m_pager = AdventurePagerView::create([this](size_t index) {
        if (isStanding()) {
            pressKey(*m_keys[index]);
        }
    });
    m_pager->setPosition(kKeysPlace);
    m_pager->setTouchPriority(BUTTON_PRIORITY);
    // This order must stay that of KIND: setDefaultIndex below and hasOpened use a kind as an
    // index, so MULTI_BATTLE, which is 2, has to be the third key.
    for (const auto kind :
         {AdventureKey::MAP_GAME, AdventureKey::VINCLA_BATTLE, AdventureKey::MULTI_BATTLE}) {
        m_keys.push_back(AdventureKey::create(kind));
        m_pager->addItem(m_keys.back());
    }
    m_pager->setDefaultIndex(mostInteresting());
    addChild(m_pager, Z_KEYS);
}

void AdventureMenuLayer::pressKey(AdventureKey& key) {
    if (!key.isEnabled() || isOperating()) {
        return;
    }
    if (key.getLock()) {
        SoundManager::playTapSE();
        if (auto* lock = UtilityForLock::checkUnlockAndCreateAttention(key.getCategory())) {
            // The qualified call runs Node's own addChild even if the scene overrides it, and the
            // depth puts the notice just above the common menu.
            getFooter().getScene().engine::Node::addChild(lock, RZCommonMenu::DEPTH + 1);
        }
        return;
    }
    // More than the 1.15 at which the pager holds the front key.
    constexpr float kSwollen = 1.25f;
    // The kind is copied, so the action doesn't need the key when it runs.
    const auto go = [this, kind = key.getKind()] {
        switch (kind) {
        case AdventureKey::MAP_GAME: goToBoardGame(); break;
        case AdventureKey::VINCLA_BATTLE: goTo(findRaidWay()); break;
        case AdventureKey::MULTI_BATTLE: leave(WayOut::CoopTop); break;
        }
    };
    press(key, go, kSwollen);
}

void AdventureMenuLayer::goToBoardGame() {
    // The event is asked for first, so a saved game whose event is no longer displayable leads to
    // the notice page and not to the interruption overlay.
    if (!MapGameEventDataManager::getInstance().displayableEvents.current()) {
        getFooter().replaceScene(ScreenEntries::noticePage.create(NoticePage::NextBoardGame, true));
    } else if (BoardRecord::getInstance().exists()) {
        getFooter().getOverlays().open(FOOTER_OVERLAY_INTERRUPTION);
    } else {
        goTo(WayOut::BoardGame);
    }
}

void AdventureMenuLayer::willOpen() {
    // One snapshot of the user serves all the keys, so they can't differ from each other.
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    for (AdventureKey* key : m_keys) {
        key->refreshBonus();
        key->updateUserData(user);
    }
}

void AdventureMenuLayer::hasOpened() {
    // Up to and including the world map step of the tutorial, nothing is opened here.
    if (TutorialProgress::get() <= TutorialProgress::kWorldMap) {
        return;
    }
    // The highlight is a second key, already open, laid over the real one. Its scale is that of
    // the pager's front key, and 5.5 is about 0.04 × 138.6, the distance from the middle of the
    // pager's ring down to that key.
    const auto highlightCoop = []() -> engine::Node* {
        AdventureKey* key = AdventureKey::create(AdventureKey::MULTI_BATTLE);
        key->open();
        key->setScale(1.15f);
        key->setPosition(kKeysPlace - engine::Point{0, 5.5f});
        return key;
    };
    std::vector<ContentOpening> openings;
    for (AdventureKey* key : m_keys) {
        openings.push_back({.category = key->getCategory(),
                            .findLock =
                                [this, key] {
                                    // The ring is set first, so that the key whose lock is asked
                                    // for is the one in front. A key already open gives null here.
                                    m_pager->setDefaultIndex(key->getKind());
                                    return key->getLock();
                                },
                            .open = [key] { key->open(); }});
    }
    // A kind works as an index here because openings was filled in the order of m_keys.
    openings[AdventureKey::MULTI_BATTLE].highlight = highlightCoop;
    ContentOpeningLayer::show(this, std::move(openings));
}
