#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"
#include "ui/scene/MapGoal.h"
#include "ui/scene/ScreenEntries.h"

// Where home, maps and errands lead to by a button or a notice.
enum class WayOut {
    Alliance,
    AllianceArenaEvent,
    AllianceList,
    AllianceRaid,
    Arena,
    ArenaGrandParty,
    ArenaLastRanking,
    ArenaRivalMatch,
    ArenaShop,
    ArenaSingleMatch,
    BeginnerGacha,
    BoardGame,
    BountyRanking,
    ChangeName,
    CharacterBox,
    CharacterSale,
    Collection,
    CoopTop,
    CrewEdit,
    Dockyard,
    EffectPencil,
    EventOpening,
    Evolution,
    FriendRequests,
    FriendSearch,
    Friends,
    Gacha,
    ItemExchange,
    LimitBreak,
    LinkAccount,
    Menu,
    Messages,
    MiningIsland,
    QuestMap,
    RaidBoxes,
    RaidStore,
    Reinforcement,
    RunGame,
    Shop,
    Trail,
    TreasureStore,
    Voyage,
    WorldMap,
};

namespace WaysOut {

// The application says what lies at the end of a way, once that exists; for the quest map in
// ScreenEntries.
ScreenEntry<>& entry(WayOut way);
bool isAt(const RZSceneBase& scene, WayOut way);

// The next screen, for callers that leave the present one in their own way. Null when the part of
// the game is locked, which the present one then tells, or isn't there. The goal is the quest
// map's.
RZSceneBase* create(WayOut way, RZSceneBase& from, const MapGoal& goal = {});

// Leaves the screen for there; once. False when it stays.
bool leave(RZSceneBase& scene, WayOut way, const MapGoal& goal = {});

}  // namespace WaysOut
