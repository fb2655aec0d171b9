/*
 * Translates an errand's target type into a place to go and whether that place is open now, and
 * then leads there. Quests are sorted by their area, the home screen is handled by itself, and the
 * other types are looked up in a table. Whether a place is open is worked out when the target is
 * made; leaving doesn't ask again.
 */
#include "ui/scene/ErrandTarget.h"

#include <algorithm>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/trail/TrailTop.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "framework/core/Clock.h"

namespace {

bool isAlways() {
    return true;
}

bool isTrailHeld() {
    return TrailTop::getInstance().findEvent().has_value();
}

struct Way {
    int target;
    WayOut way;
    bool (*isOpen)();
};

// These three are not in the table, because where they lead depends on more of the errand than its
// type.
constexpr int kQuest = 1;
constexpr int kQuestOfCategory = 10;
constexpr int kHome = 15;

// The conditions are functions so that they are asked at each lookup, not once when the table is
// set up.
const Way kWays[] = {
    {2, WayOut::CrewEdit, isAlways},
    {3, WayOut::Reinforcement, isAlways},
    {4, WayOut::Evolution, isAlways},
    {5, WayOut::Gacha, isAlways},
    {6, WayOut::Arena, isAlways},
    {7, WayOut::BoardGame, [] { return MapGameEventDataManager::getInstance().isEventActive(); }},
    {8, WayOut::LimitBreak, isAlways},
    {9, WayOut::MiningIsland,
     [] {
         return std::ranges::any_of(MiningIslandDataManager::getInstance().getFacilities(),
                                    &FacilityData::isBuilt);
     }},
    {11, WayOut::EventOpening, isAlways},
    {12, WayOut::Trail, isTrailHeld},
    {13, WayOut::ChangeName, isAlways},
    {14, WayOut::EffectPencil, isAlways},
    {16, WayOut::LinkAccount, isAlways},
    {17, WayOut::AllianceArenaEvent,
     [] { return MstAssaultRumbleEventModel::findCurrentId(Login::getServerTime()) != 0; }},
    {18, WayOut::RunGame, isAlways},
};

// The first that fits the quest's area.
ErrandTarget questOf(const Errand& errand) {
    using Area = MstAreaModel;
    constexpr int kStoryCategory = 3;
    const int64_t area = errand.targetAreaId;
    // The order matters: a raid request goes to the raid whatever its area is, and the quest map
    // is left for areas that none of the checks claims.
    if (errand.isRaidRequest || Area::isVinclaBattle(area)) {
        return {.way = WayOut::AllianceRaid,
                .isOpen = VinclaBattleEventDataManager::getInstance().isEventActive()};
    }
    if (Area::isMultiQuestEventArea(area)) {
        return {.way = WayOut::CoopTop,
                .isOpen = MstCoopAdventureModel::hasAvailableModelWithDisplayPeriod(
                    Clock::wallSeconds())};
    }
    if (Area::isVoyageArea(area)) {
        return {.way = WayOut::Voyage,
                .goal = {.areaId = static_cast<int>(area)},
                .isOpen = Area::isEnableArea(area, Clock::wallSeconds())};
    }
    MapGoal goal = MapGoal::toQuest(area, static_cast<int>(errand.targetQuestId));
    // Only type 10 narrows the map to a category; -1 stands for none.
    goal.category = errand.targetType == kQuestOfCategory ? kStoryCategory : -1;
    goal.candidateQuestIds.assign(errand.questIds.begin(), errand.questIds.end());
    // A special area is open at once. Any other must not be an extra quest, and its entry scenario
    // must be finished.
    return {
        .way = WayOut::QuestMap,
        .goal = goal,
        .isOpen = Area::isSpecialArea(goal.areaId) ||
                  (!Area::isExtraQuest(area) &&
                   MstAreaMapScenarioModel::isAreaFinishedEnterScenario(static_cast<int>(area)))};
}

}  // namespace

ErrandTarget ErrandTarget::of(const Errand& errand) {
    if (errand.targetType == kQuest || errand.targetType == kQuestOfCategory) {
        return questOf(errand);
    }
    // No way is set here, which is what makes leave() turn to the home screen; the errand's type
    // only decides how that screen is entered.
    if (errand.targetType == kHome) {
        const bool isChange = errand.type.find("MypageOrderChangeTotal") != std::string::npos;
        return {.homeFor = isChange ? ScreenEntries::CREATE_FROM_CHARACTER_CHANGE
                                    : ScreenEntries::CREATE_FROM_SCREEN,
                .isOpen = true};
    }
    const Way* const way = std::ranges::find(kWays, errand.targetType, &Way::target);
    // A type that the table doesn't know gives a target with nothing but its defaults.
    return way == std::end(kWays) ? ErrandTarget()
                                  : ErrandTarget{.way = way->way, .isOpen = way->isOpen()};
}

// No screen stays below the next one, whatever the errands were opened from.
bool ErrandTarget::leave(RZSceneBase& scene) const {
    if (way == WayOut::AllianceArenaEvent) {
        return WaysOut::leave(scene, *way);  // which may have to ask the server first
    }
    // Without a way the next screen is home, entered as homeFor says.
    RZSceneBase* const next =
        way ? WaysOut::create(*way, scene, goal) : ScreenEntries::home.create(homeFor);
    // False if no scene could be made, in which case the current one stays; otherwise the result
    // of the change itself.
    return next && scene.topScene(next);
}
