#pragma once

#include <optional>

#include "arenafight/data/FightFacts.h"
#include "data/arena/ArenaFightRecord.h"
#include "data/deck/ArenaDeck.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/scene/WaysOut.h"

class RZSceneBase;
namespace rzlayout {
class Layout;
}

// How the kinds of fights differ on their way from the choice of an opponent to the result.
struct MatchKind {
    ArenaKind crews = ArenaKind::Attack;
    // The period that must not be over before the fight; a trail has none.
    std::optional<ArenaPeriod> period = {};
    arenafight::GameMode mode = arenafight::GameMode::Ordinary;
    // Where the player came from, and goes back to.
    WayOut home = WayOut::Arena;

    static const MatchKind& of(FightType type);
    // The screen that "home" names, or the game's home where that isn't there.
    RZSceneBase* createHome() const;
    // After a fight; on a trail the crew stands where it was.
    RZSceneBase* createNext() const;
};
