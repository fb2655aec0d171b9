#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

// Where a trigger stands; each place knows some types.
enum class TriggerUse {
    Now = 1,       // of behaviours and abilities
    Skill = 2,     // as it was when the skill began
    Running = 4,   // of effects that hold for a time
    Also = 8,      // those that must hold besides
    Captain = 16,  // how far a captain's skill is
    Super = 32,    // or a super skill
};

// For whom a trigger is asked. A stage has neither fighter nor team.
struct Subject {
    const Fighter* fighter = nullptr;
    std::optional<Team> team;
    const SkillNotes* notes = nullptr;
};

bool holds(const FightState& fight, const Effect& effect, const Subject& subject, TriggerUse use);
// Those that must hold besides the first one.
bool othersHold(const FightState& fight, const Effect& effect, const Subject& subject);
// The events that a running effect answers to, one by one; nothing if its trigger counts none.
std::optional<int> eventsOf(const Trigger& trigger, const Fighter* owner);

// How far the condition of a super or a captain's skill has come, from 0 to 1.
double superReadiness(const FightState& fight, const Fighter& fighter);
double captainReadiness(const FightState& fight, Team team);
// By how much effects divide a captain's readiness.
double captainFactor(const FightState& fight, Team team);
// Once it was late or bad enough for his super skill, that stays so.
void noteSuperCondition(const FightState& fight, Fighter& fighter);

}  // namespace arenafight
