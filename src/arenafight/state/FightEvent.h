#pragma once

#include <cstdint>
#include <string>

#include "arenafight/data/Teams.h"

namespace arenafight {

enum class EventKind : uint8_t {
    Begins,
    EffectsBegin,
    MotionBegins,
    Voice,
    Struck,
    Harm,
    Missed,
    Healed,
    ShieldUp,
    ShieldGone,
    StateBegins,
    StateEnds,
    StateShortened,
    Resisted,
    Avoided,
    RaiseBegins,
    RaiseEnds,
    SkillBegins,
    EffectChosen,
    EffectDone,
    SkillEnds,
    Falls,
    FliesOut,
    Held,
    Revives,
    Board,
    Enters,
    OrderChanged,
    CaptainReserved,
    CaptainGivesBack,
    LastSeconds,
    Decided,
};

// What a tick has done, for the screen. In their order events are the log of a fight: two fights
// are the same if their logs are.
struct FightEvent {
    EventKind kind = EventKind::Begins;
    int tick = 0;
    FighterId by = NOBODY;
    FighterId who = NOBODY;
    // What they mean is told where the kind is written: an amount, a number of ticks, a kind.
    int value = 0;
    int detail = 0;
    // Which of his behaviours an act's effect comes from, a raise's Source or RaiseEnd, or a
    // Poisoning.
    int cause = 0;
    FighterList targets;

    // A line of the log: the tick, the name and the numbers up to the last that isn't 0.
    std::string text() const;
    bool operator==(const FightEvent&) const = default;
};

enum class HitKind { Normal = 0, Guarded = 1, Critical = 2, CriticalGuarded = 3 };
enum class VoiceKind { Attack = 0, Damage = 1, Defeat = 2, Skill = 3 };
enum class SkillKind { Active = 0, Super = 1, Captains = 2 };
// Why a raise, a shield or the like counts no more.
enum class RaiseEnd { Over = 0, Lost = 1, Cancelled = 2 };
enum class Poisoning { First = 0, Further = 1 };
// What lowered or raised a harm, as bits.
enum HarmChange {
    HARM_CRITICAL = 1,
    HARM_GUARDED = 2,
    HARM_REDUCED = 4,
    HARM_RAISED = 8,
    HARM_TAKEN_RAISED = 16
};
// For what trait of the other one an ability did that: his attribute, from 1 on, his type, from 11
// on, or one of these.
enum MatchedTrait { MATCHED_TYPE = 10, MATCHED_TAG = 20, MATCHED_GROUP = 21 };
// Notes a change and its trait, of which the first counts. Only for the last three changes.
void noteChange(int& changes, HarmChange change, int trait);
int traitOf(int changes, HarmChange change);

}  // namespace arenafight
