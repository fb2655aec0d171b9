/*
 * Keeps the turns for which a single character is under something, with one set of steps for all
 * kinds. rowOf() says for each counter where its turns lie, which state is reported, what resists
 * it and what must be cleared with it. hinder() and hinderAll() let leftOf() add and resist the
 * turns, then hold() writes them and draws the consequences. relieve() takes turns off, and
 * whatever runs out goes through free(), which clears, reports and refreshes.
 */
#include "battle/rules/Counters.h"

#include <algorithm>
#include <optional>

#include "battle/actors/Battle.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/Resists.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/Health.h"
#include "battle/rules/Outcome.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/Hunger.h"

namespace Quest {
namespace {

// The sum of old and new turns stops here: 95 and 10 more make 99.
constexpr int kMostTurns = 99;

struct Row {
    using Own = CharacterAbnormalState;

    // Null for the barrier alone, so use turnsIn() or turnsOf() instead of following it directly.
    int Own::*turns;
    StateKind state = StateKind::None;
    std::optional<Hindrance> resisted;
    // What goes with it when it ends.
    void (*clear)(Own& own) = nullptr;
};

// A counter that gives only its turns is reported without a state, can't be resisted and has
// nothing to clear.
Row rowOf(Counter counter) {
    using Own = CharacterAbnormalState;
    using K = StateKind;
    using H = Hindrance;
    switch (counter) {
    case Counter::Bind: return {&Own::bindTurns, K::Bind, H::Bind};
    case Counter::SkillBind: return {&Own::skillBindTurns, K::SkillBind, H::SkillBind};
    case Counter::LeaderSkillBind:
        return {&Own::leaderSkillBindTurns, K::LeaderSkillBind, H::LeaderSkillBind};
    case Counter::MemberSkillBind: return {&Own::memberSkillBindTurns, K::None, H::MemberSkillBind};
    case Counter::Silence: return {&Own::silenceTurns, K::None, H::Silence};
    case Counter::Paralysis:
        return {&Own::paralyzeTurns, K::Paralysis, H::Paralysis, [](Own& own) {
                    own.paralyzeChance = 0;
                    own.paralyzed = false;
                }};
    case Counter::Blow: return {&Own::blownTurns, K::None, H::Blow};
    case Counter::SkillTurnFixed:
        return {&Own::skillTurnFixedTurns, K::None, std::nullopt,
                [](Own& own) { own.skillTurnFixedTiming = 0; }};
    case Counter::DisabledSlot: return {&Own::slotDisabledTurns, K::None, H::DisabledSlot};
    case Counter::KeptSlot: return {&Own::chanceSlotKeepTurns};
    case Counter::LockedSlot:
        return {&Own::tapTimingLockSlotTurns, K::None, H::LockedSlot,
                [](Own& own) { own.tapTimingLockSlotTeamValue = 0; }};
    case Counter::DeadlyPoison:
        return {&Own::deadlyPoisonTurns, K::DeadlyPoison, std::nullopt,
                [](Own& own) { own.deadlyPoisonDamage = 0; }};
    case Counter::Guts:
        return {&Own::gutsTurns, K::EnemyGuts, std::nullopt,
                [](Own& own) { own.gutsUsed = false; }};
    case Counter::Strike:
        return {&Own::counterTurns, K::Counter, std::nullopt,
                [](Own& own) { own.counterDamage = 0; }};
    case Counter::Charm: return {&Own::amoramTurns, K::Charm};
    case Counter::CharmLock: return {&Own::amoramLockedTurns, K::CharmLock};
    case Counter::Formidable:
        // Who has only just become formidable stays so once more.
        return {&Own::formidableTurns, K::Formidable, std::nullopt, [](Own& own) {
                    // free() has already set the turns to 0 when this runs, so it may write 1
                    // back. The flag is used up by that, and the next time it ends for good.
                    own.formidableTurns = own.formidableFlag ? 1 : 0;
                    own.formidableFlag = false;
                }};
    case Counter::EnemyParalysis:
        return {&Own::enemyParalyzeTurns, K::EnemyParalysis, std::nullopt, [](Own& own) {
                    own.enemyParalyzeChance = 0;
                    own.enemyParalyzeFlag = false;
                    own.paralysisDrawn = false;
                }};
    case Counter::BountyHead: return {&Own::bountyHeadTurns, K::BountyHead};
    case Counter::Barrier: break;
    }
    // A barrier's turns lie with all else about it.
    return {nullptr, K::ComboBarrier, std::nullopt, [](Own& own) { own.barrier = Barrier(); }};
}

// Whose passive skills work has changed.
bool changesBonuses(Counter counter) {
    // When one of these ends, free() has the bonuses worked out again.
    return counter == Counter::LeaderSkillBind || counter == Counter::MemberSkillBind ||
           counter == Counter::Blow;
}

int& turnsIn(Actor& actor, const Row& row) {
    return row.turns ? actor.abnormalState.*row.turns : actor.abnormalState.barrier.turns;
}

// How many turns are left, of the new ones and those that were there, after all that resists them.
int leftOf(Battle& battle, Actor& actor, Counter counter, int turns, Outcome& outcome) {
    const Row row = rowOf(counter);
    // A negative number counts as none, so it can't eat up new turns.
    const int before = std::max(0, turnsIn(actor, row));
    const int all = std::min(kMostTurns, before + turns);
    // Only allies resist, and only what has a hindrance in its row. They are given the whole sum
    // along with what was there before.
    return row.resisted && actor.team == Team::Allies
               ? turnsAfterResists(battle, &actor, *row.resisted, all, outcome, before)
               : all;
}

void hold(Battle& battle, Actor& actor, Counter counter, int turns, bool isOwn, Outcome& outcome) {
    // Everything was resisted, so what was there ends too; free() does nothing if there was none.
    if (turns <= 0) {
        free(battle, actor, counter, outcome);
        return;
    }
    const Row row = rowOf(counter);
    // Set, not added: leftOf() has already counted the old turns in.
    turnsIn(actor, row) = turns;
    outcome.entries.push_back(StateChange{row.state, &actor});
    if (actor.team != Team::Allies) {
        return;
    }
    if (counter == Counter::LeaderSkillBind) {
        // After an attack his strongest form costs him power, even if he has to leave it early.
        if (!isOwn && battle.marks.hasAttackedForTurnCountdown) {
            drainPower(battle, actor, outcome);
        }
        endCaptainActions(battle, actor, outcome);
    }
    // The party's own skills take nothing that he has put by.
    if (isOwn || (counter != Counter::Bind && counter != Counter::LeaderSkillBind &&
                  counter != Counter::Blow)) {
        return;
    }
    // Only an ally held from outside by a bind, a leader skill bind or a blow gets here. All three
    // cost him his stocked healing, the last two his hunger as well, and a blow also what
    // forgetEnemySkills() drops.
    loseStockedHealing(battle.field.status, actor.status.stockDamageHealing);
    if (counter != Counter::Bind) {
        resetHunger(battle, actor, outcome);
    }
    if (counter == Counter::Blow) {
        forgetEnemySkills(battle, &actor);
    }
}

}  // namespace

// Reads the same place as turnsIn(), which can't take a const actor.
int turnsOf(const Actor& actor, Counter counter) {
    const Row row = rowOf(counter);
    return row.turns ? actor.abnormalState.*row.turns : actor.abnormalState.barrier.turns;
}

void setTurns(Actor& actor, Counter counter, int turns) {
    turnsIn(actor, rowOf(counter)) = turns;
}

bool hinder(Battle& battle, Actor& actor, Counter counter, int turns, Outcome& outcome) {
    // Nobody blows enemies away.
    if (turns <= 0 || (counter == Counter::Blow && actor.team == Team::Enemies)) {
        return false;
    }
    // With 2 turns there and 3 new ones, 5 are put to the resists; if 0 come back, the old 2 are
    // gone as well.
    const int left = leftOf(battle, actor, counter, turns, outcome);
    hold(battle, actor, counter, left, false, outcome);
    return left > 0;
}

void hinderAll(Battle& battle, const std::vector<Actor*>& actors, Counter counter, int turns,
               bool isOwn, Outcome& outcome) {
    if (turns <= 0) {
        return;
    }
    // Each number belongs to the actor at the same index. Somebody listed twice doesn't get the
    // turns twice, since both sums are made before either is written.
    std::vector<int> left;
    for (Actor* const actor : actors) {
        left.push_back(leftOf(battle, *actor, counter, turns, outcome));
    }
    for (size_t i = 0; i < actors.size(); ++i) {
        hold(battle, *actors[i], counter, left[i], isOwn, outcome);
    }
}

void wearLocks(Battle& battle, Actor& ally, Outcome& outcome) {
    const CharacterAbnormalState& own = ally.abnormalState;
    // A timing of 0 means that no tap wears the lock, even if the last tap's number is 0 as well.
    const auto isTimed = [&ally](int timing) {
        return timing != 0 && timing == static_cast<int>(ally.lastTapTiming);
    };
    // The lock's number tells by its tens who has set it.
    if (isTimed(own.tapTimingLockSlotTeamValue % 10)) {
        relieve(battle, ally, Counter::LockedSlot, 1, outcome);
    }
    if (isTimed(own.skillTurnFixedTiming)) {
        relieve(battle, ally, Counter::SkillTurnFixed, 1, outcome);
    }
}

bool relieve(Battle& battle, Actor& actor, Counter counter, int turns, Outcome& outcome) {
    int& own = turnsIn(actor, rowOf(counter));
    if (own <= 0) {
        return false;
    }
    // Of 3 turns 1 off leaves 2, which isn't reported. Taking off as many as there are, or asking
    // for 0 or less, ends it altogether.
    if (turns > 0 && own > turns) {
        own -= turns;
    } else {
        // The turns must still stand here: free() returns at once when it finds 0, and nothing
        // would be cleared or reported.
        free(battle, actor, counter, outcome);
    }
    return true;
}

void free(Battle& battle, Actor& actor, Counter counter, Outcome& outcome) {
    const Row row = rowOf(counter);
    // Lets callers free somebody who isn't held, without a report or a refresh.
    if (turnsIn(actor, row) == 0) {
        return;
    }
    // Must come before the clearing, which may set turns anew for the formidable.
    turnsIn(actor, row) = 0;
    if (row.clear) {
        row.clear(actor.abnormalState);
    }
    outcome.entries.push_back(StateChange{row.state, &actor, false});
    if (counter == Counter::Blow) {
        outcome.entries.push_back(Order{&actor, orders::ComeBack{}});
    }
    // A captain who was held has not seen what became of the party's health.
    if (counter == Counter::Bind) {
        countHealthTurns(battle, false);
    }
    // Comes after the turns are gone, so that the bonuses are counted without the bind or blow.
    if (changesBonuses(counter)) {
        refreshBonuses(battle, outcome);
    }
}

std::optional<Hindrance> hindranceOf(Counter counter) {
    return rowOf(counter).resisted;
}

const Counter* counterOf(StateKind kind) {
    // Only counters of enemies are searched, so a state such as Bind gives null though it has a
    // row. The list is static because the caller gets a pointer into it.
    static constexpr Counter kOfEnemies[] = {
        Counter::DeadlyPoison, Counter::Guts,           Counter::Strike,
        Counter::Barrier,      Counter::Charm,          Counter::CharmLock,
        Counter::Formidable,   Counter::EnemyParalysis, Counter::BountyHead,
    };
    const auto* const found = std::ranges::find_if(
        kOfEnemies, [kind](Counter counter) { return rowOf(counter).state == kind; });
    return found == std::end(kOfEnemies) ? nullptr : found;
}

}  // namespace Quest
