/*
 * Turns a way into the next screen and changes to it. A table gives each way its lock, its kind of
 * change and the entry that makes its screen; the application fills the entries that entry hands
 * out, and create and isAt read the same ones. To leave, create first looks for a lock and, if
 * there is one, shows its balloon on the present screen instead of making the next. The quest
 * map's screen needs a goal, so its entry lies outside the table. The alliances' arena event may
 * ask the server before the change.
 */
#include "ui/scene/WaysOut.h"

#include <algorithm>

#include "data/arena/ZurovezEraroAttention.h"
#include "data/user/UserDataManager.h"
#include "data/world/WorldMapCondition.h"
#include "db/models/Rows.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/Clock.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/scene/AskServer.h"

namespace WaysOut {
namespace {

using Unlock = MstUnlockLevelModel;
using Balloon = TutorialLockUnlockMessageBalloon;

// High among the screen's children, so that the balloon is drawn over those with a lower order.
constexpr int kBalloonDepth = 16'000;

// The goal goes unused here; it lets the function stand in the table beside those that need it.
// Null means that the way is open.
template <Unlock::UNLOCK_CATEGORY CATEGORY>
Balloon* findLock(const MapGoal&) {
    return UtilityForLock::checkUnlockAndCreateAttention(CATEGORY);
}

// The rank alone decides whether the way is open. The balloon is made only for a player whose rank
// doesn't reach the level yet.
Balloon* findEventOpeningLock(const MapGoal& goal) {
    constexpr auto kCategory = Unlock::UNLOCK_CATEGORY_CHALLENGE_QUEST;
    const int rank = UserDataManager::getInstance().createUserData().getRank();
    return Unlock::isUnlockLevelOver(kCategory, rank) ? nullptr : findLock<kCategory>(goal);
}

Balloon* findQuestLock(const MapGoal& goal) {
    return UtilityForLock::checkUnlockedQuestAndCreateAttention(goal.areaId, goal.questId,
                                                                goal.category != -1);
}

struct Way {
    WayOut way;
    // Leaves nothing below the next screen.
    bool isTop;
    // What the player is told who may not go there yet.
    Balloon* (*findLock)(const MapGoal& goal);
    // Filled by the application through entry. Where shared is set, this one stays unused and its
    // name is never logged.
    ScreenEntry<> own;
    // Set for a screen that others lead to as well.
    ScreenEntry<>* shared = nullptr;

    ScreenEntry<>& entry() { return shared ? *shared : own; }
};

// The table is built at the first call and lives as long as the program. It has to be handed out
// by reference: the application stores the makers of screens in these very rows, and a copy would
// lose them.
Way& find(WayOut way) {
    static Way ways[] = {
        {WayOut::Alliance, false, findLock<Unlock::UNLOCK_CATEGORY_ALLIANCE>,
         ScreenEntry<>("alliance")},
        {WayOut::AllianceArenaEvent, true, findLock<Unlock::UNLOCK_CATEGORY_ASSAULT_RUMBLE>,
         ScreenEntry<>("arena event of the alliances")},
        {WayOut::AllianceList, false, nullptr, ScreenEntry<>("list of the alliances")},
        {WayOut::AllianceRaid, false, findLock<Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE>,
         ScreenEntry<>("raids of the alliance")},
        {WayOut::Arena, true, findLock<Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO>,
         ScreenEntry<>("arena")},
        {WayOut::ArenaGrandParty, true, findLock<Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP>,
         ScreenEntry<>("grand party of the arena")},
        {WayOut::ArenaLastRanking, false, findLock<Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO>,
         ScreenEntry<>("last ranking of the arena")},
        {WayOut::ArenaRivalMatch, true, findLock<Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO>,
         ScreenEntry<>("rival matches of the arena")},
        {WayOut::ArenaShop, false, nullptr, ScreenEntry<>("shop of the arena")},
        {WayOut::ArenaSingleMatch, true, findLock<Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO>,
         ScreenEntry<>("single matches of the arena")},
        {WayOut::BeginnerGacha, true, nullptr, ScreenEntry<>("free gacha for beginners")},
        {WayOut::BoardGame, false, findLock<Unlock::UNLOCK_CATEGORY_MAP_GAME>,
         ScreenEntry<>("board game")},
        {WayOut::BountyRanking, false, nullptr, ScreenEntry<>("ranking of the bounties")},
        {WayOut::ChangeName, true, nullptr, ScreenEntry<>("change of the player's name")},
        {WayOut::CharacterBox, false, nullptr, ScreenEntry<>("characters")},
        {WayOut::CharacterSale, false, nullptr, ScreenEntry<>("sale of characters")},
        {WayOut::Collection, false, nullptr, ScreenEntry<>("collection")},
        {WayOut::CoopTop, true, findLock<Unlock::UNLOCK_CATEGORY_COOP>, ScreenEntry<>("co-op")},
        {WayOut::CrewEdit, false, nullptr, ScreenEntry<>("crews")},
        {WayOut::Dockyard, false, nullptr, ScreenEntry<>("dockyard")},
        {WayOut::EffectPencil, true, nullptr, ScreenEntry<>("effect pencil")},
        {WayOut::EventOpening, true, findEventOpeningLock, ScreenEntry<>("opening of events")},
        {WayOut::Evolution, false, nullptr, ScreenEntry<>("evolution")},
        {WayOut::FriendRequests, false, nullptr, ScreenEntry<>("requests of friends")},
        {WayOut::FriendSearch, false, nullptr, ScreenEntry<>("search for friends")},
        {WayOut::Friends, false, nullptr, ScreenEntry<>("friends")},
        {WayOut::Gacha, true, nullptr, ScreenEntry<>(""), &ScreenEntries::gashaBar},
        {WayOut::ItemExchange, false, nullptr, ScreenEntry<>("exchange of items")},
        {WayOut::LimitBreak, true, nullptr, ScreenEntry<>("limit breaks")},
        {WayOut::LinkAccount, true, nullptr, ScreenEntry<>("link to another account")},
        {WayOut::Menu, false, nullptr, ScreenEntry<>("other menu")},
        {WayOut::Messages, false, nullptr, ScreenEntry<>(""), &ScreenEntries::messages},
        {WayOut::MiningIsland, false, nullptr, ScreenEntry<>("mining island")},
        {WayOut::QuestMap, false, findQuestLock, ScreenEntry<>("quest map")},
        {WayOut::RaidBoxes, false, findLock<Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE>,
         ScreenEntry<>("boxes of a raid")},
        {WayOut::RaidStore, false, findLock<Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE>,
         ScreenEntry<>("exchange of a raid's proofs")},
        {WayOut::Reinforcement, false, nullptr, ScreenEntry<>("reinforcement")},
        {WayOut::RunGame, true, nullptr, ScreenEntry<>("run game")},
        {WayOut::Shop, false, nullptr, ScreenEntry<>("shop")},
        {WayOut::Trail, false, nullptr, ScreenEntry<>("trails")},
        {WayOut::TreasureStore, false, nullptr, ScreenEntry<>("exchange of treasure tickets")},
        {WayOut::Voyage, true, findLock<Unlock::UNLOCK_CATEGORY_VOYAGE>, ScreenEntry<>(""),
         &ScreenEntries::worldMap},
        {WayOut::WorldMap, true, nullptr, ScreenEntry<>(""), &ScreenEntries::worldMap},
    };
    // The result is used without a look at the end of the table, so each value of WayOut must have
    // its row. A new way needs one before anything asks for it.
    return *std::ranges::find(ways, way, &Way::way);
}

// Opens the voyage at the area, or where the player left it when there is no such area.
void openVoyageAt(int areaId) {
    // Set before the area is looked up, so that an unknown area still opens the voyage, at the
    // place remembered for it.
    WorldMapCondition::setMode(WorldMap::VOYAGE);
    const auto area = findRows<MstAreaModel>(MstAreaModel::AreaId == areaId).first();
    if (!area) {
        return;
    }
    const auto mapId = static_cast<int>(area->mapTypeId);
    const std::vector<int> areas =
        MstAreaModel::getAreaIds({mapId}, WorldMap::VOYAGE, Clock::wallSeconds());
    // The condition stores the area's position in the map's list, not its id: with areas 11, 12
    // and 15, area 15 becomes 2. An area that the list doesn't hold at this time leaves the
    // remembered place as it was.
    const auto found = std::ranges::find(areas, areaId);
    if (found != areas.end()) {
        WorldMapCondition::setCondition(WorldMap::VOYAGE, mapId,
                                        static_cast<int>(found - areas.begin()));
    }
}

// False both when create gives no screen and when the scene refuses the change; in either case the
// present scene goes on. The ways marked as top drop the scenes beneath, the others replace just
// this one.
bool change(RZSceneBase& scene, WayOut way, const MapGoal& goal) {
    RZSceneBase* next = create(way, scene, goal);
    return next && (find(way).isTop ? scene.topScene(next) : scene.replaceScene(next));
}

}  // namespace

ScreenEntry<>& entry(WayOut way) {
    return find(way).entry();
}

// The quest map's row has an entry that is never filled, so the shared one is asked. Voyage and
// WorldMap share one entry too and get the same answer here.
bool isAt(const RZSceneBase& scene, WayOut way) {
    return way == WayOut::QuestMap ? ScreenEntries::areaMap.isAt(scene) : entry(way).isAt(scene);
}

RZSceneBase* create(WayOut way, RZSceneBase& from, const MapGoal& goal) {
    Way& found = find(way);
    // The lock comes before anything is changed: a player who may not go on a voyage keeps the
    // mode and place of his world map.
    if (Balloon* lock = found.findLock ? found.findLock(goal) : nullptr) {
        // Called by its class, so that an addChild which the screen defines itself is passed over.
        from.engine::Node::addChild(lock, kBalloonDepth);
        return nullptr;
    }
    if (way == WayOut::Voyage) {
        // The world map's entry takes no arguments, so the voyage's place has to be stored before
        // the screen is made.
        openVoyageAt(goal.areaId);
    }
    return way == WayOut::QuestMap ? ScreenEntries::areaMap.create(goal) : found.entry().create();
}

bool leave(RZSceneBase& scene, WayOut way, const MapGoal& goal) {
    // The lock known here may be out of date for this way, so a closed one is checked with the
    // server first. When it is already open, the change happens at once.
    const bool mayHaveOpened =
        way == WayOut::AllianceArenaEvent && !TutorialContentLockUtility::isUnlockContentCategory(
                                                 Unlock::UNLOCK_CATEGORY_ASSAULT_RUMBLE);
    if (!mayHaveOpened) {
        return change(scene, way, goal);
    }
    const auto request = [](RZHttpAgent& agent, auto done) {
        ZurovezEraroAttention::getInstance().requestAdventureMenuDispInfo(agent, done);
    };
    askServer(
        &scene, request,
        [&scene, way](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                // Goes through create again, which looks for the lock anew: if it is still closed,
                // the player now gets the balloon. The goal can be left empty because this way's
                // lock doesn't read it.
                change(scene, way, {});
            }
        },
        Waiting::Clear);
    // The request is out, but the change is still to come. The caller learns nothing more of how
    // it ends; after a failed request the screen stays.
    return true;
}

}  // namespace WaysOut
