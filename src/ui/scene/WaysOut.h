#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"
#include "ui/scene/ScreenEntries.h"

// Where home, maps and errands lead to by a button or a notice.
enum class WayOut {
    Alliance,
    AllianceArenaEvent,
    AllianceRaid,
    Arena,
    ArenaGrandParty,
    BoardGame,
    BountyRanking,
    ChangeName,
    CharacterBox,
    CharacterSale,
    Collection,
    CoopQuests,
    CrewEdit,
    Dockyard,
    EffectPencil,
    EventOpening,
    Evolution,
    Friends,
    Gacha,
    ItemExchange,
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

// The next screen, for callers that leave the present one in their own way. Null as below.
RZSceneBase* create(WayOut way);

// Leaves the screen for there; once. False when it stays: the part of the game is locked, which the
// screen then tells by itself, or isn't there.
bool leave(RZSceneBase& scene, WayOut way);

}  // namespace WaysOut
