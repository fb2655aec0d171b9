#pragma once

#include <cstdint>
#include <variant>
#include <vector>

#include "battle/actors/Orders.h"

namespace Quest {

enum class SkillKind {
    None,
    Skill,
    Exceed,
    Versus,
    Ship,
    Captain,
    Member,
    Potential,
    Support,
    LastTap,
    SuperCooperation,
    Rush,
    Initial,
    CoopAction,
};

enum class NumberPlace { Default, Middle, High, Low, OnTarget };

// Somebody was hurt; the health has fallen already.
struct Blow {
    engine::Ref<Actor> attacker;
    engine::Ref<Actor> target;
    int64_t amount = 0;
    int64_t extra = 0;
    int64_t parryBase = 0;
    NumberPlace place = NumberPlace::Default;
    // 0 for none.
    int recoil = 0;
    bool showsNumber = true;
    bool asksWhoDied = true;
    bool isCommitted = false;
    bool isByHpCondition = false;
    bool isSkill = false;
    bool hasAttribute = true;
    bool isBarrage = false;
    bool isRaised = false;
};

// Somebody was healed; without a target it was the party.
struct Cure {
    engine::Ref<Actor> target;
    int64_t amount = 0;
};

struct StateChange {
    int state = 0;
    Team team = Team::None;
    // Of a state that one enemy keeps himself.
    engine::Ref<Actor> bearer;
    bool hasBegun = true;
};

// Who has acted, and by what.
struct Acted {
    engine::Ref<Actor> actor;
    SkillKind kind = SkillKind::None;
};

struct Order {
    engine::Ref<Actor> actor;
    orders::Any order;
};

// A presentation or cut-in that is due.
struct Play {
    engine::Ref<Actor> user;
    SkillKind kind = SkillKind::None;
};

// The player has to choose before the waiting effects go on.
struct Choice {
    int kind = 0;
    engine::Ref<Actor> user;
};

// A change that can't be read off a number.
enum class CueKind {
    SlotDrawn,
    TurnCounterUp,
    TurnCounterDown,
    BarrierWeakened,
    BarrierBroken,
    BarrierRestored,
    FortressWeakened,
    FortressBroken,
    GaugeRewound,
};
struct Cue {
    CueKind kind = CueKind::SlotDrawn;
    engine::Ref<Actor> actor;
};

// What a rule has changed, in the order in which it happened. Rules know no element, event or
// sound: the director's show() makes all of these from it.
struct Outcome {
    using Entry = std::variant<Blow, Cure, StateChange, Acted, Order, Play, Choice, Cue>;
    std::vector<Entry> entries;
};

}  // namespace Quest
