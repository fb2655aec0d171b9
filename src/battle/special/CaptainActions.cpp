/*
 * Decides what a captain can do on a swipe, does it, and counts down what lasts afterwards.
 * captainActionOf and takeCaptainActions both walk kActions and ask isPossible, but one stops at
 * the first hit while the other takes each action that is possible. Jumps and hiding are kept as
 * turns left on the actor, which landJumps and countDownCaptainActions bring down to 0. A jump
 * also needs an earlier allowJumps, since isPossible looks at mayJump.
 */
#include "battle/special/CaptainActions.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Forms.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/Combination.h"
#include "battle/special/Crew.h"
#include "battle/special/Hunger.h"

namespace Quest {
namespace {

using K = CaptainEffect;
// The order is the priority in captainActionOf. In takeCaptainActions an earlier action can rule
// out a later one, as isPossible is asked afresh before each.
constexpr std::array kActions{K::Jump, K::Combine, K::Gear, K::Stealth, K::Renko};

int turnsOf(const Battle& battle, const Actor& captain, const char* key) {
    constexpr int64_t kMost = 99;
    // Both keys, for hiding and for cooling, are read from the captain's own Stealth effect.
    // Without that effect the answer is 0, so nothing starts.
    const PassiveEffect* const hiding = ownEffect(battle, captain, K::Stealth);
    return hiding
               ? static_cast<int>(std::clamp<int64_t>(hiding->source.args.integer(key), 0, kMost))
               : 0;
}

// Somebody has to stay for the enemies.
bool hasCompany(const BattleField& field, const Actor& captain) {
    return field.allies.find([&captain](const Actor& ally) {
        return &ally != &captain && !ally.isBlownAway() && !ally.isHeld() &&
               ally.uniqueAbnormalState.jumpTurns <= 0;
    });
}

bool isPossible(const Battle& battle, const Actor& captain, K action) {
    const CharacterUniqueParameter& own = captain.uniqueParameter;
    const BattleField& field = battle.field;
    // The condition of a jump has to hold as a turn begins, too.
    if (!ownEffect(battle, captain, action) ||
        (action == K::Jump && !captain.uniqueAbnormalState.mayJump)) {
        return false;
    }
    // Combine leaves here with canCombine's answer alone; the rules about place, a combined party
    // and the fortress below are for the other actions.
    if (action == K::Combine) {
        return canCombine(battle, captain);
    }
    if (captain.slotIndex != captain.originalSlotIndex || field.isCombined() ||
        field.status.fortressActive) {
        return false;
    }
    switch (action) {
    case K::Jump: return captain.uniqueAbnormalState.jumpTurns <= 0 && hasCompany(field, captain);
    case K::Stealth: return own.stealthTurns <= 0 && own.stealthCoolingTurns <= 0;
    // The gears are there also without power: then the player is told what is missing.
    default:
        return isFree(captain) && (action == K::Gear || canChangeGear(battle, captain, action));
    }
}

void take(Battle& battle, Actor& captain, K action, Outcome& outcome) {
    switch (action) {
    case K::Jump:
        captain.uniqueAbnormalState.jumpTurns = JUMP_TURNS;
        outcome.entries.push_back(Order{&captain, orders::Jump{}});
        break;
    case K::Stealth:
        // Set before takeForm, which isn't told of the action and can only go by what the
        // captain's fields say.
        captain.uniqueParameter.stealthTurns = turnsOf(battle, captain, "stealth_turn");
        takeForm(battle, captain, outcome);
        break;
    case K::Combine: combine(battle, captain, outcome); break;
    default: changeGear(battle, captain, action, outcome); break;
    }
    noteActed(&outcome, &captain, SkillKind::Captain);
}

}  // namespace

CaptainEffect captainActionOf(const Battle& battle, const Actor& captain) {
    // The mark and the bind are checked here and not in isPossible, so takeCaptainActions doesn't
    // look at them.
    const bool isAble = captain.hasCaptainMark() && captain.abnormalState.leaderSkillBindTurns <= 0;
    const auto* const action = std::ranges::find_if(
        kActions, [&](K each) { return isAble && isPossible(battle, captain, each); });
    return action == kActions.end() ? K::None : *action;
}

void takeCaptainActions(Battle& battle, Actor& captain, Outcome& outcome) {
    for (const K action : kActions) {
        if (isPossible(battle, captain, action)) {
            take(battle, captain, action, outcome);
        }
    }
}

void allowJumps(Battle& battle) {
    battle.field.allies.each([&battle](Actor& ally) {
        // Or-ed in, so a later turn in which the condition fails doesn't take the leave back;
        // isPossible asks for the effect again at the jump itself.
        ally.uniqueAbnormalState.mayJump |= ally.hasCaptainMark() && !ally.isBlownAway() &&
                                            ownEffect(battle, ally, K::Jump) != nullptr;
    });
}

void landJumps(Battle& battle, Outcome& outcome) {
    // A wave may be won after its turn has ended.
    if (std::exchange(battle.memory.haveJumpsPassed, true)) {
        return;
    }
    battle.field.allies.each([&](Actor& ally) {
        int& jump = ally.uniqueAbnormalState.jumpTurns;
        // The count drops only for an ally who isn't blown away, since the tests before it cut the
        // expression short. A fresh jump goes from 2 to 1 on the first landing call and comes down
        // on the second.
        if (jump > 0 && !ally.isBlownAway() && --jump == 0) {
            outcome.entries.push_back(Order{&ally, orders::JumpReturn{}});
        }
    });
}

void countDownCaptainActions(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        CharacterUniqueParameter& own = ally.uniqueParameter;
        // The comparison gives 1 or 0, so the count stops at 0. It has to run before the cooling
        // turns are set below: a new cooling of 3 then still stands at 3 after this call.
        own.stealthCoolingTurns -= own.stealthCoolingTurns > 0;
        if (own.stealthTurns > 0 && --own.stealthTurns == 0) {
            own.stealthCoolingTurns = turnsOf(battle, ally, "cooling_turn");
            takeForm(battle, ally, outcome);
        }
    });
    // Power and hunger move only when this mark is set, but the combination counts down on every
    // call.
    if (battle.marks.hasAttackedForTurnCountdown) {
        drainPower(battle, outcome);
        countDownHunger(battle, outcome);
    }
    countDownCombination(battle, outcome);
}

void endCaptainActions(Battle& battle, Actor& captain, Outcome& outcome) {
    leaveGear(battle, captain, outcome);
    if (captain.uniqueAbnormalState.combineTurns > 0) {
        breakUp(battle, outcome);
    }
}

void forgetCaptainActions(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        // The exchange clears the turns and tells whether there were any, so only those who were
        // up get an order to return, blown away or not.
        if (std::exchange(ally.uniqueAbnormalState.jumpTurns, 0) > 0) {
            outcome.entries.push_back(Order{&ally, orders::JumpReturn{}});
        }
        ally.uniqueParameter.stealthCoolingTurns = 0;
        if (std::exchange(ally.uniqueParameter.stealthTurns, 0) > 0) {
            takeForm(battle, ally, outcome);
        }
        if (ally.isHungry() || ally.uniqueAbnormalState.extraLeaderSkillTurns > 0) {
            resetHunger(battle, ally, outcome);
        }
    });
    breakUp(battle, outcome);
    // Cleared in a walk of its own after breakUp, so that cooling turns which breakUp may write
    // don't outlast the new beginning.
    battle.field.allies.each([](Actor& ally) {
        CharacterForm& form = ally.uniqueAbnormalState;
        form.combineCoolingTurns = form.combineReservedCoolingTurns = 0;
    });
}

}  // namespace Quest
