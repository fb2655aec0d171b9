#pragma once

#include <cstdint>
#include <variant>
#include <vector>

#include "battle/actors/Orders.h"
#include "battle/data/StateKind.h"

namespace Quest {

enum class Hindrance;

enum class NumberPlace { Default, Middle, High, Low, OnTarget };

// Somebody was hurt; the health has fallen already.
struct Blow {
    // Nobody where a state, a map or a bomb has struck.
    engine::Ref<Actor> attacker;
    // An ally stands for the whole party.
    engine::Ref<Actor> target;
    int64_t amount = 0;
    // Of an attack that is told hit by hit: what of the amount was told before.
    int64_t told = 0;
    DamageKind kind = DamageKind::Attack;
    NumberPlace place = NumberPlace::Default;
    bool showsNumber = true;
    bool asksWhoDied = true;
    bool isCommitted = false;
    bool isSkill = false;
    bool hasAttribute = true;
    // Where nobody has struck: a map and some states have one of their own.
    Attribute attribute = Attribute::None;
    bool isBarrage = false;
    bool isRaised = false;
    // It doesn't count against a barrier that so many hits break.
    bool sparesBarrier = false;

    int64_t newAmount() const { return amount - told; }
};

// Somebody was healed; without a target it was the party.
struct Cure {
    engine::Ref<Actor> target;
    int64_t amount = 0;
    // Whose attack has earned it: it shows when what he has knocked out of an enemy arrives.
    engine::Ref<Actor> carrier = {};
    // What members' skills have added to it.
    int64_t extra = 0;
    // So much of it the party had room for.
    int64_t gained = 0;
};

struct StateChange {
    StateKind state = StateKind::None;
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

// The player has to choose before the waiting effects go on; SkillEngine::resume() takes his
// answer.
enum class ChoiceKind {
    // Characters; the effects say how many.
    Members,
    // A new captain, also one from among the members.
    Captain,
    CaptainFromMembers,
    // Whether the user hands the captaincy over, or gets it back.
    Shift,
    // Which of the states are cancelled, raised or set.
    CancelledStates,
    RaisedStates,
    Buffs,
    AttributeAndTypes,
    // Which good state the user keeps for later.
    KeptState,
    // He moves slots from chip to chip.
    Slots,
};
struct Choice {
    ChoiceKind kind = ChoiceKind::Members;
    engine::Ref<Actor> user;
    std::vector<SkillEffect> effects;
    // Captains add to what a character's own skill does.
    bool isOfOwnSkill = false;
};

// An effect has come about without a skill: a captain's answer, what a state has put off, what the
// player has chosen. It is seen on those whom it could touch just before.
struct Came {
    enum class Look {
        Usual,
        // Nothing that covers the field, since it may come with each tap.
        Quiet,
        // On each of them, whatever it looks like in a skill.
        OnEach,
    };
    engine::Ref<Actor> user;
    SkillEffect effect;
    std::vector<engine::Ref<Actor>> touched;
    Look look = Look::Usual;
    // It was put off, and calls out as it comes.
    bool isHeard = false;
    // At whom he aims with an effect for one.
    engine::Ref<Actor> target = {};
};

// A change that can't be read off a number.
enum class CueKind {
    SlotDrawn,
    TurnCounterUp,
    TurnCounterDown,
    // The first skill that a passing turn has charged; the others get ready unheard.
    SkillReady,
    CriticallyStruck,
    // A blow by chance has spared an enemy.
    Missed,
    // A blow that should have been the last was endured, and one more of the same attacker.
    Endured,
    Repelled,
    DamageCut,
    BarrierWeakened,
    BarrierBroken,
    BarrierRestored,
    FortressWeakened,
    FortressBroken,
    GaugeRewound,
    // An enemy has joined the others.
    HelpCame,
    // An ally was spared a hindrance, or some turns of it.
    Resisted,
    // A skill has taken something off a hindrance of an ally's; the amount is what is left.
    Relieved,
    HealedByMap,
    // What an ally's attack has knocked out of an enemy is kept for the turn's end.
    RecoveryCollected,
    BombCaught,
    // A fallen enemy has left something that will heal the party.
    SoulLeft,
    // A paralysed enemy misses its turn.
    EnemyHeld,
    // A captain has kept an enemy from taking the party's good states.
    CancelPrevented,
    // A state that an ally had kept has come again.
    StateKept,
    // A captain strikes before a wave's first turn. It hurts as it is seen to hit.
    FirstStrike,
    // Luck lets a captain do something after the attacks, for the first time in the turn. The
    // amount is the place of the marked enemy.
    LuckyStrike,
    // An enemy has emptied what an ally had saved up.
    StocksCleared,
    // Of captains, however many.
    GotHungry,
    Fed,
};
struct Cue {
    CueKind kind = CueKind::SlotDrawn;
    engine::Ref<Actor> actor;
    // What a barrier or the fortress has taken, or how many turns were resisted.
    int64_t amount = 0;
    // What was resisted.
    Hindrance hindrance = {};
};

// What a rule has changed, in the order in which it happened. Rules know no element, event or
// sound: the director's show() makes all of these from it.
struct Outcome {
    using Entry = std::variant<Blow, Cure, StateChange, Acted, Order, Play, Choice, Came, Cue>;
    std::vector<Entry> entries;
};

// Whether it tells of such a thing, from the given entry on.
bool hasCue(const Outcome& outcome, CueKind kind, size_t first = 0);

// Who has struck somebody with what is told here; nobody if it was without an attribute.
engine::Ref<Actor> strikerOf(const Outcome& outcome, const Actor* struck);

}  // namespace Quest
