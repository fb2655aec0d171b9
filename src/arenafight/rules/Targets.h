#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

// Who uses an effect; a stage has nobody. Confused fighters take the teams the other way round.
struct User {
    const Fighter* fighter = nullptr;
    bool isConfused = false;
};

// How the final choice among candidates is made.
struct Choice {
    // Running effects also touch reserves and whoever is out.
    bool withReserves = false;
    // Healing passes over those who have all their health, where it looks for the weakest.
    bool onlyWounded = false;
    // Effects that act once prefer those whom they help.
    bool prefersHelped = false;
};

// Whom an effect could touch by its criteria. Draws nothing.
FighterList candidatesFor(const FightState& fight, const User& user, const Effect& effect);
// The team that an effect is meant for, if for one.
std::optional<Team> teamFor(const User& user, const Whom& whom);
// Those of them who can be touched, and are drawn or chosen among more.
FighterList chooseFrom(FightState& fight, const User& user, const Effect& effect,
                       FighterList candidates, const Choice& choice);

bool canBeTouched(const FightState& fight, FighterId id);
// How far somebody stands outside of the effect's unstretched range.
double beyondReach(const Fighter& user, const Effect& effect, const Fighter& target);

}  // namespace arenafight
