/*
 * Moves the counters that decide who may act and when: the turns of skills and of the ship, the
 * rhythm of enemies, and the versus and super change gauges. Effects on allies go through
 * changeAllies, which runs one change on each ally from meantAllies and reports whether at least
 * one took it. The change itself picks who is passed over; with isAsked set it gives its answer
 * and leaves the counters alone.
 */
#include <algorithm>

#include "battle/actors/SkillCharge.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/FirstOfType.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/Resists.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"

namespace Quest {
namespace {

int value(const EffectRun& run) {
    // Amounts below 0 become 0, so the effects that use this can't run backwards, and fractions
    // are dropped.
    return static_cast<int>(std::max(0.0, run.arguments.number("value")));
}

// A number below 0 is the price of a skill: the others wait longer.
int turnsOff(const EffectRun& run) {
    constexpr double kMost = 999;
    // Clamped before the cast, because converting a double outside the range of int is undefined.
    return static_cast<int>(std::clamp(run.arguments.number("value"), -kMost, kMost));
}

template <class Change>
bool changeAllies(EffectRun& run, const Change& change) {
    bool hasChanged = false;
    for (Actor* const ally : meantAllies(run)) {
        // The |= makes the call for every ally, also after one has changed; a || with the call on
        // its right would stop at the first.
        hasChanged |= change(*ally);
    }
    return hasChanged;
}

bool shorten(EffectRun& run, bool includesUser) {
    const int turns = turnsOff(run);
    return changeAllies(run, [&](Actor& ally) {
        const Skill& skill = ally.skill;
        // Some go on charging when they are full, and some effects don't ask, unless the player
        // picks for whom they are.
        const bool charges =
            skill.remainingTurns > 0 || skill.chargesBeyondFull ||
            (run.type() == EffectType::SkillTurnsDownWithSelfToo && !run.arguments.has("select"));
        // A user who is left out doesn't count as changed either: if he is the only one still
        // charging, shortenSkillTurns reports false.
        if (!ally.hasSkill || !charges || (!includesUser && &ally == &run.user)) {
            return false;
        }
        if (!run.isAsked) {
            chargeSkill(ally.skill, turns);
            run.outcome.entries.push_back(Cue{CueKind::TurnCounterDown, &ally});
        }
        return true;
    });
}

}  // namespace

bool shortenSkillTurns(EffectRun& run) {
    return shorten(run, false);
}

bool shortenAllSkillTurns(EffectRun& run) {
    return shorten(run, true);
}

bool lengthenSkillTurns(EffectRun& run) {
    const int turns = value(run);
    return changeAllies(run, [&](Actor& ally) {
        Skill& skill = ally.skill;
        // avoidsStates is looked at only in a real run, so when asked, an ally counts even if he
        // would then be passed over. Someone already waiting his full interval can't be set back
        // further.
        if (!ally.hasSkill || &ally == &run.user || (!run.isAsked && ally.avoidsStates()) ||
            skill.remainingTurns >= skill.interval) {
            return false;
        }
        if (!run.isAsked) {
            // Cut to the room that is left before resists are applied: with an interval of 10, 8
            // turns remaining and 5 to add, resists work on 2, not on 5.
            const int added = std::min(turns, skill.interval - skill.remainingTurns);
            skill.remainingTurns +=
                turnsAfterResists(run.battle, &ally, Hindrance::SkillTurnsUp, added, run.outcome);
            run.outcome.entries.push_back(Cue{CueKind::TurnCounterUp, &ally});
        }
        return true;
    });
}

// Its captain's skill acts, since it has used its own.
bool strengthenCaptain(EffectRun& run) {
    run.user.abnormalState.leaderSkillEnableTurns += run.turns();
    const bool waitsForIt =
        firstOfType(run.user.leaderSkill.conditions, PassiveConditionType::CaptainEnhanced);
    if (waitsForIt && run.user.hasCaptainMark() &&
        run.user.abnormalState.leaderSkillBindTurns <= 0) {
        run.outcome.entries.push_back(Acted{&run.user, SkillKind::Captain});
    }
    // Done after the enable turns were added, so that the bonuses are worked out from the new
    // count.
    refreshBonuses(run.battle, run.outcome);
    return true;
}

bool shortenShipTurns(EffectRun& run) {
    const bool charges = run.status.hasShipSkill && run.status.shipTurnsLeft > 0;
    if (charges && !run.isAsked) {
        // With 2 turns left and a value of 5 the ship is at 0, ready and not below.
        run.status.shipTurnsLeft = std::max(0, run.status.shipTurnsLeft - value(run));
    }
    return charges;
}

bool endShipBind(EffectRun& run) {
    return run.isAsked ? run.status.isInForce(StateKind::ShipBind)
                       : run.turns() > 0 && shortenState(run.battle, StateKind::ShipBind,
                                                         run.turns(), run.outcome);
}

// Enemies strike at once, and in another rhythm from then on.
bool changeInterval(EffectRun& run) {
    const bool isReset = run.type() == EffectType::Berserk;
    // Berserk has to give its state first. If that fails, the rhythm and the waiting turns stay as
    // they were.
    if (isReset && !giveState(run)) {
        return false;
    }
    const int interval = isReset ? 1 : run.turns();
    if (run.arguments.text("location") != "all") {
        // An interval of -1 lets him strike once more, and never again.
        run.user.enemyAI.attackInterval = std::max(interval, -1);
        run.user.enemyAI.attackTurns = 0;
        forgetDelayed(run.battle, run.user, run.outcome);
        return true;
    }
    bool hasChanged = false;
    run.field.enemies.each([&](Actor& enemy) {
        if (enemy.isStanding() && matches(run.field, run.arguments.criteria(), enemy, &run.user)) {
            // For a group, an interval of 0 or less keeps each enemy's own rhythm; they still
            // strike at once, as attackTurns goes to 0 either way.
            if (interval > 0) {
                enemy.enemyAI.attackInterval = interval;
            }
            enemy.enemyAI.attackTurns = 0;
            forgetDelayed(run.battle, enemy, run.outcome);
            // The others lose their mark of having acted, so that this turn's strike is open to
            // them again. The user keeps his, being the one who acts now.
            if (&enemy != &run.user) {
                enemy.status.actedThisTurn = false;
            }
            hasChanged = true;
        }
    });
    return hasChanged;
}

bool fillVersusGauge(EffectRun& run) {
    const bool isOwn = run.type() == EffectType::VersusUp;
    return changeAllies(run, [&](Actor& ally) {
        VersusSkill& skill = ally.versusSkill;
        // For VersusUp from an ally only the user's own gauge fills; other types reach all who are
        // meant. A skill that is cooling or full is passed over and doesn't count as changed.
        if ((isOwn && run.isAllys() && &ally != &run.user) || !ally.hasVersusSkill ||
            skill.isCooling() || skill.gauge >= skill.gaugeMax) {
            return false;
        }
        if (!run.isAsked) {
            skill.add(static_cast<float>(run.arguments.number("value")));
        }
        return true;
    });
}

bool fillSuperChange(EffectRun& run) {
    const bool isOwn = run.type() == EffectType::SuperChangeUp;
    return changeAllies(run, [&](Actor& ally) {
        PassiveSkillState& skill = ally.superChangeSkill;
        if ((isOwn && run.isAllys() && &ally != &run.user) || !ally.hasSuperChangeSkill ||
            skill.superChangeGauge >= skill.superChangeGaugeMax) {
            return false;
        }
        if (!run.isAsked) {
            // A gauge of 90 with 20 to add and a maximum of 100 stops at 100.
            skill.superChangeGauge =
                std::min(skill.superChangeGauge + value(run), skill.superChangeGaugeMax);
        }
        return true;
    });
}

}  // namespace Quest
