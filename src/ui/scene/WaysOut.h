#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"
#include "ui/scene/ScreenEntries.h"

// Where home, maps and errands lead to by a button or a notice.
enum class WayOut {
    AllianceArenaEvent,
    AllianceRaid,
    Arena,
    ArenaGrandParty,
    BoardGame,
    BountyRanking,
    ChangeName,
    CoopQuests,
    CrewEdit,
    EffectPencil,
    EventOpening,
    Evolution,
    Gacha,
    LimitBreak,
    LinkAccount,
    Menu,
    Messages,
    MiningIsland,
    QuestMap,
    Reinforcement,
    RunGame,
    Shop,
    Trail,
    WorldMap,
};

namespace WaysOut {

// The application says what lies at the end of a way, once that exists.
ScreenEntry<>& entry(WayOut way);

// Leaves the screen for there; once. False when it stays: the part of the game is locked, which the
// screen then tells by itself, or isn't there.
bool leave(RZSceneBase& scene, WayOut way);

}  // namespace WaysOut
