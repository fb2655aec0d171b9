/*
 * Puts hindrances on characters and takes them off again: binds, silence, paralysis, faint, delay,
 * charm and marks on enemies. Effects that only move a counter find it in kHindranceRows and go
 * through hinderByEffect or endHindrance, which afterwards let weighAnew refresh what hangs on it.
 * Effects on enemies that need more than a counter go through markEnemies, which filters with
 * canBeMarked and begins the state for each one left. Most handlers pick their targets first and,
 * when only asked, return whether there are any before changing anything.
 */
#include <algorithm>
#include <array>

#include "battle/data/EffectTypes.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/Resists.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

// Upper limit for charm turns, an enemy's attack counter after a delay, and the taps asked for by
// fixSkillTurns.
constexpr int kLongest = 99;

// Which counter an effect raises or lowers.
struct HindranceRow {
    EffectType type;
    Counter counter;
};
// Several types share a counter: OwnBind, Bind and EndBind all lead to Counter::Bind. Whether it
// is raised or lowered depends on the handler, not on the row.
constexpr std::array kHindranceRows{
    HindranceRow{EffectType::OwnBind, Counter::Bind},
    HindranceRow{EffectType::Bind, Counter::Bind},
    HindranceRow{EffectType::OwnLeaderSkillBind, Counter::LeaderSkillBind},
    HindranceRow{EffectType::LeaderSkillBind, Counter::LeaderSkillBind},
    HindranceRow{EffectType::OwnSkillBind, Counter::SkillBind},
    HindranceRow{EffectType::SkillBind, Counter::SkillBind},
    HindranceRow{EffectType::MemberSkillBind, Counter::MemberSkillBind},
    HindranceRow{EffectType::Silence, Counter::Silence},
    HindranceRow{EffectType::DisableSlot, Counter::DisabledSlot},
    HindranceRow{EffectType::EndBind, Counter::Bind},
    HindranceRow{EffectType::EndLeaderSkillBind, Counter::LeaderSkillBind},
    HindranceRow{EffectType::EndSkillBind, Counter::SkillBind},
    HindranceRow{EffectType::EndMemberSkillBind, Counter::MemberSkillBind},
    HindranceRow{EffectType::EndSilence, Counter::Silence},
    HindranceRow{EffectType::EndParalysis, Counter::Paralysis},
    HindranceRow{EffectType::EndBlow, Counter::Blow},
    HindranceRow{EffectType::EndDisabledSlot, Counter::DisabledSlot},
    HindranceRow{EffectType::EndLockedSlot, Counter::LockedSlot},
};

// The type must have a row, as the result of the search is used without a test. A new type that is
// sent to hinderByEffect or endHindrance needs its row first.
Counter counterOf(EffectType type) {
    return std::ranges::find(kHindranceRows, type, &HindranceRow::type)->counter;
}

// Those of one's own side mean the user when they mean one.
bool isOwn(EffectType type) {
    return type == EffectType::OwnBind || type == EffectType::OwnLeaderSkillBind ||
           type == EffectType::OwnSkillBind;
}

// Works out anew what depends on who is free to act.
void weighAnew(EffectRun& run, Counter counter) {
    // Has to run after the counters have changed. Its callers do so once for all characters, not
    // after each one.
    switch (counter) {
    case Counter::LeaderSkillBind:
    case Counter::MemberSkillBind:
    case Counter::Blow: refreshBonuses(run.battle, run.outcome); break;
    case Counter::Bind:
    case Counter::DisabledSlot: replanCooperation(run.battle); break;
    default: break;
    }
}

// Whom an effect hinders. Who hides is spared when it comes for several, but an enemy doesn't wait
// for him to come out. He aims at a hidden one only where nobody else is left.
std::vector<Actor*> hindered(EffectRun& run) {
    const EffectType type = run.type();
    // This way out skips the criteria and the test for hiding below. A bind of the leader skill
    // finds nobody when the user has no captain mark.
    if (meansOne(run) && isOwn(type)) {
        std::vector<Actor*> own;
        if (run.means(run.user) &&
            (type != EffectType::OwnLeaderSkillBind || run.user.hasCaptainMark())) {
            own.push_back(&run.user);
        }
        return own;
    }
    // Only these are states that somebody may be immune to.
    const bool isState = type == EffectType::Bind || type == EffectType::Faint;
    // For several, an effect of one's own side reaches the user's team and the others reach his
    // opponents.
    std::vector<Actor*> actors = reached(
        run, {.side = isOwn(type) ? run.user.team : run.opponents(), .singleIsTarget = true});
    std::erase_if(actors, [&](const Actor* actor) {
        const bool isMeant = isState
                                 ? canSetState(run.battle, run.user, run.effect, *actor)
                                 : matches(run.field, run.arguments.criteria(), *actor, &run.user);
        // A hidden character still counts when the effect is only asked about, and one who is
        // aimed at alone isn't spared here. He drops out only when an effect for several is
        // carried out.
        return !isMeant || (!run.isAsked && !meansOne(run) && actor->avoidsStates());
    });
    return actors;
}

bool canBeMarked(const EffectRun& run, const Actor& enemy) {
    const CharacterAbnormalState& own = enemy.abnormalState;
    if (!enemy.isStanding() || !canSetState(run.battle, run.user, run.effect, enemy)) {
        return false;
    }
    switch (run.type()) {
    case EffectType::ParalyseEnemy:
    // A paralysis that is still running is neither renewed nor lengthened.
    case EffectType::ForcedParalysis: return own.enemyParalyzeTurns <= 0;
    // Without "additional" a charm must outlast the present one: with 3 turns left, another 3 are
    // refused and 4 are taken.
    case EffectType::Charm: return run.arguments.has("additional") || own.amoramTurns < run.turns();
    // A lock needs a charm to hold on to, and a second lock waits until the first has run out.
    case EffectType::LockCharm: return own.amoramTurns > 0 && own.amoramLockedTurns <= 0;
    case EffectType::Formidable: return enemy.parameter.maxHealth >= run.arguments.integer("hp");
    default: return true;
    }
}

// Marks each enemy whom the effect can do something to now.
template <class Mark>
bool markEnemies(EffectRun& run, const Mark& mark) {
    std::vector<Actor*> enemies = reached(run, {.side = Team::Enemies, .singleIsTarget = true});
    // Everybody is tested before the first mark is set, so marking one enemy can't change whether
    // the next one qualifies.
    std::erase_if(enemies, [&run](const Actor* enemy) { return !canBeMarked(run, *enemy); });
    if (!run.isAsked) {
        for (Actor* const enemy : enemies) {
            // The numbers are written first, so that beginState is given an enemy who already
            // carries them.
            mark(*enemy);
            beginState(run.battle, infoOf(run.type()).allyState, run.outcome, enemy);
        }
    }
    return !enemies.empty();
}

}  // namespace

bool hinderByEffect(EffectRun& run) {
    const Counter counter = counterOf(run.type());
    const std::vector<Actor*> actors = hindered(run);
    if (!run.isAsked && !actors.empty()) {
        hinderAll(run.battle, actors, counter, run.turns(), isOwn(run.type()), run.outcome);
        weighAnew(run, counter);
    }
    // Tells whether the effect had somebody to aim at, not whether the hindrance held.
    return !actors.empty();
}

bool endHindrance(EffectRun& run) {
    const Counter counter = counterOf(run.type());
    // Locked slots are taken off by number, all other hindrances by turns.
    const char* const key = counter == Counter::LockedSlot ? "count" : "turn";
    const int turns = static_cast<int>(run.arguments.number(key));
    const bool isOfSlot = counter == Counter::LockedSlot || counter == Counter::DisabledSlot;
    // Each counter that can be ended here must have a Hindrance, because the cue below takes it
    // without a test.
    const std::optional<Hindrance> hindrance = hindranceOf(counter);
    bool hasEnded = false;
    run.field.allies.each([&](Actor& ally) {
        // Ending a blow is only for those who are blown away, and every other relief is only for
        // those who are not.
        const bool isMeant = run.means(ally) && ally.isStanding() &&
                             ally.isBlownAway() == (counter == Counter::Blow) &&
                             matches(run.field, run.arguments.criteria(), ally, &run.user);
        if (isMeant && turnsOf(ally, counter) > 0) {
            hasEnded = true;
            // Of binds nothing is taken off without a number; the others end then.
            if (!run.isAsked && (turns > 0 || counter != Counter::Bind)) {
                relieve(run.battle, ally, counter, turns, run.outcome);
                // A slot that is freed by no number at all is seen as if some were left.
                const int left = isOfSlot && turns <= 0 ? 1 : turnsOf(ally, counter);
                run.outcome.entries.push_back(Cue{CueKind::Relieved, &ally, left, *hindrance});
            }
        }
    });
    if (hasEnded && !run.isAsked) {
        weighAnew(run, counter);
    }
    // cureSlots stands first so that it is called even when an ally was relieved; the other way
    // round, the slots would be left out in just that case.
    return counter == Counter::Paralysis ? cureSlots(run, Slot::Palsy) || hasEnded : hasEnded;
}

// Enemies act so much later.
bool delayEnemies(EffectRun& run) {
    if (!setState(run.battle, run.user, run.effect, run.outcome)) {
        return false;
    }
    AbnormalState& state = run.status.state(StateKind::Delay);
    state.delayTargets.clear();
    const int asked = run.turns();
    // Captains may have lengthened it.
    const int turns = asked > 0 ? state.left() : asked;
    int longest = 0;
    bool isAnyLater = false;
    for (Actor* const enemy : reached(run, {.side = run.opponents(), .singleIsTarget = true})) {
        int& left = enemy->enemyAI.attackTurns;
        // The attack counter stays between -1 and 99: 98 and 3 more give 99, 0 less 2 gives -1.
        // The skill's own counter below is moved without limits.
        left = std::clamp(left + turns, -1, kLongest);
        enemy->skill.remainingTurns += turns;
        longest = std::max(longest, left);
        isAnyLater = true;
        // They are told apart by their slots alone, and an enemy may delay allies.
        if (enemy->team == Team::Enemies) {
            // The list was emptied above, so it holds only the enemies reached this time.
            state.delayTargets.push_back(enemy->originalSlotIndex);
        }
        run.outcome.entries.push_back(StateChange{StateKind::Delay, enemy, true});
        run.outcome.entries.push_back(Cue{CueKind::TurnCounterUp, enemy, turns - asked});
    }
    // The state lasts as long as the slowest of the delayed enemies still has to wait, while
    // turnAtSet keeps the length of the delay itself.
    state.turn = longest;
    state.turnAtSet = turns;
    return isAnyLater;
}

bool paralyseEnemies(EffectRun& run) {
    return markEnemies(run, [&run](Actor& enemy) {
        // canBeMarked has left out those already paralysed, so no running turns or chance are
        // overwritten.
        enemy.abnormalState.enemyParalyzeTurns = run.turns();
        enemy.abnormalState.enemyParalyzeChance = static_cast<float>(run.arguments.number("rate"));
    });
}

bool charmEnemies(EffectRun& run) {
    const bool isLock = run.type() == EffectType::LockCharm;
    const bool isAdded = run.arguments.has("additional");
    // Without a "turn" nobody is marked, and a question gets false as well.
    return run.arguments.has("turn") && markEnemies(run, [&](Actor& enemy) {
               CharacterAbnormalState& own = enemy.abnormalState;
               int& turns = isLock ? own.amoramLockedTurns : own.amoramTurns;
               // With 2 turns left, 3 additional ones make 5, and 3 plain ones make 3. A lock
               // always starts from its own number, even with "additional", and nothing goes
               // beyond 99.
               turns = std::min(kLongest, run.turns() + (isAdded && !isLock ? turns : 0));
           });
}

bool makeFormidable(EffectRun& run) {
    constexpr int kBySkill = 2;
    // The length is fixed here; the turns of the effect play no part.
    return markEnemies(run, [](Actor& enemy) { enemy.abnormalState.formidableTurns = kBySkill; });
}

bool putPriceOnHeads(EffectRun& run) {
    // There is no test for an earlier price in canBeMarked, so a new one replaces all of the old,
    // conditions included. Without a coefficient the factor is 1.
    return markEnemies(run, [&run](Actor& enemy) {
        CharacterAbnormalState& own = enemy.abnormalState;
        own.bountyHeadTurns = run.turns();
        own.bountyHeadValue = static_cast<int>(run.arguments.integer("count"));
        own.bountyHeadFactor = run.arguments.number("coefficient", 1);
        own.bountyHeadAttributes = run.arguments.integers("trademarks");
        own.bountyHeadTypes = run.arguments.integers("character_types");
        own.bountyHeadTags = run.arguments.integers("character_tags");
        own.bountyHeadEvaluateOr = run.arguments.integer("is_evaluate_or") != 0;
    });
}

bool paralyseAllies(EffectRun& run) {
    const std::vector<Actor*> allies = hindered(run);
    if (run.isAsked) {
        return !allies.empty();
    }
    for (Actor* const ally : allies) {
        // The chance belongs to a paralysis that has taken hold. Where hinder reports none, the
        // earlier chance stays as it was.
        if (hinder(run.battle, *ally, Counter::Paralysis, run.turns(), run.outcome)) {
            ally->abnormalState.paralyzeChance =
                static_cast<float>(run.arguments.number("coefficient"));
        }
    }
    return !allies.empty();
}

// The skills of these don't charge until so many of their taps were timed as it asks.
bool fixSkillTurns(EffectRun& run) {
    std::vector<Actor*> allies = hindered(run);
    // The same skill may just have blown him away.
    std::erase_if(allies, [](const Actor* ally) {
        // A count that is still open isn't started over.
        return ally->abnormalState.skillTurnFixedTurns > 0 || !ally->isOnField();
    });
    if (run.isAsked) {
        return !allies.empty();
    }
    for (Actor* const ally : allies) {
        CharacterAbnormalState& own = ally->abnormalState;
        own.skillTurnFixedTurns =
            std::clamp(static_cast<int>(run.arguments.number("count")), 0, kLongest);
        own.skillTurnFixedTiming = static_cast<int>(run.arguments.integer("timing"));
    }
    return !allies.empty();
}

bool faintAllies(EffectRun& run) {
    std::vector<Actor*> allies = hindered(run);
    if (run.isAsked || allies.empty()) {
        return !allies.empty();
    }
    // All resist before anybody faints: who has fainted helps nobody any more.
    std::erase_if(allies, [&run](Actor* ally) {
        // A faint is weighed as a hindrance of 1 turn, so a resist that takes this turn away
        // leaves nothing and the ally is dropped from the list.
        return turnsAfterResists(run.battle, ally, Hindrance::Faint, 1, run.outcome) <= 0;
    });
    for (Actor* const ally : allies) {
        CharacterAbnormalState& own = ally->abnormalState;
        own.fainted = true;
        // A further faint can raise the factor but not lower it: 1.5 followed by 1.2 stays 1.5.
        own.faintFactor = std::max(own.faintFactor, run.arguments.number("coefficient"));
        run.outcome.entries.push_back(StateChange{StateKind::Faint, ally, true});
    }
    // True even if everybody resisted, since there was somebody to aim at.
    return true;
}

bool endFaint(EffectRun& run) {
    bool hasEnded = false;
    run.field.allies.each([&](Actor& ally) {
        CharacterAbnormalState& own = ally.abnormalState;
        if (own.fainted && run.means(ally) && ally.isOnField() &&
            matches(run.field, run.arguments.criteria(), ally, &run.user)) {
            hasEnded = true;
            if (!run.isAsked) {
                own.fainted = false;
                // Back to the neutral 1, or the next faint would be compared with the factor of
                // this one.
                own.faintFactor = 1;
                run.outcome.entries.push_back(StateChange{StateKind::Faint, &ally, false});
            }
        }
    });
    if (hasEnded && !run.isAsked) {
        // Called once, after all the flags are cleared, so it counts everybody who has come round.
        countHealthTurns(run.battle, false);
    }
    return hasEnded;
}

}  // namespace Quest
