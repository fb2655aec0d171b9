/*
 * Keeps the power behind a captain's changes of form, for Gear and Renko alike, and works out
 * which form comes next. kPowers ties each action to its fields and argument keys, so reading,
 * gaining and draining share their code. readPower sets the bounds that gain and drainPower then
 * go by. Meals, taps and slots raise a count, the strongest form uses it up, and at 0 leaveGear
 * takes the captain back to himself. Each change writes transformLevel before it calls takeForm.
 */
#include "battle/special/CaptainPower.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "battle/data/FirstOfType.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"

namespace Quest {
namespace {

using K = CaptainEffect;
using Own = CharacterUniqueParameter;

// TIRED and STRONGEST_BY_MEALS are both 2, so a level of 2 can't be read without the action: with
// Gear it is a strongest form, with Renko a tired one.
enum Form { ITSELF = -1, FIRST, STRONGEST, TIRED, STRONGEST_BY_MEALS = 2 };

struct Power {
    K action;
    int Own::*count;
    int Own::*most;
    int Own::*step;
    const char* mostKey;
    const char* stepKey;
};
constexpr Power kPowers[]{{K::Gear, &Own::gearCount, &Own::gearCountMax, &Own::gearCountStep,
                           "max_gear_count", "decrement_gear_count"},
                          {K::Renko, &Own::renkoCount, &Own::renkoCountMax, &Own::renkoCountStep,
                           "max_renko_count", "decrement_renko_count"}};

const Power& powerOf(K action) {
    // The index has to match the order of kPowers. Everything but Renko gets the row of Gear, so a
    // further action needs a row there and a case here.
    return kPowers[action == K::Renko ? 1 : 0];
}

bool isInStrongest(const Actor& captain, K action) {
    const int form = captain.uniqueAbnormalState.transformLevel;
    return form == STRONGEST || (action == K::Gear && form == STRONGEST_BY_MEALS);
}

bool isAtHome(const Actor& captain) {
    return captain.slotIndex == captain.originalSlotIndex && !captain.isBlownAway();
}

bool canGain(const Battle& battle, const Actor& captain, K action) {
    // No power is gained in a strongest form, so nothing refills the count while drainPower lowers
    // it.
    return has(battle, captain, action) && captain.hasCaptainMark() && isAtHome(captain) &&
           captain.abnormalState.leaderSkillBindTurns <= 0 && !isInStrongest(captain, action);
}

void gain(Actor& captain, K action) {
    Own& own = captain.uniqueParameter;
    const Power& power = powerOf(action);
    own.*power.count = std::min(own.*power.count + 1, own.*power.most);
}

// What a swipe leads to; the same form when there is nothing or not enough power.
int nextForm(const Actor& captain, K action) {
    const Power& power = powerOf(action);
    // At least 1, since with both numbers at 0 the test for STRONGEST would hold without any
    // power.
    const int most = std::max(1, captain.uniqueParameter.*power.most);
    const int count = std::min(most, captain.uniqueParameter.*power.count);
    const int form = captain.uniqueAbnormalState.transformLevel;
    switch (form) {
    // Renko gets to FIRST with no power at all, Gear with half, rounded down: if the most is 5, a
    // count of 2 will do.
    case ITSELF: return action == K::Renko || count >= most / 2 ? FIRST : ITSELF;
    // Without full power a swipe in FIRST leads back, so the form changes either way.
    case FIRST: return count >= most ? STRONGEST : ITSELF;
    case STRONGEST: return ITSELF;
    // A captain tired by Renko keeps his form, which canChangeGear takes as no change, so a swipe
    // does nothing for him.
    default: return action == K::Gear && form == STRONGEST_BY_MEALS ? ITSELF : form;
    }
}

}  // namespace

void readPower(Actor& captain, const PassiveSkill& skill) {
    constexpr int64_t kMost = 999;
    for (const Power& power : kPowers) {
        const PassiveEffect* const effect = firstOfType(skill.effects, power.action);
        if (!effect) {
            continue;
        }
        // The most is at least 1, but a step may be 0, and then the count doesn't drain. A power
        // that the skill lacks was passed over above and keeps its earlier bounds.
        const auto number = [&](const char* key, int64_t least) {
            return static_cast<int>(std::clamp(effect->source.args.integer(key), least, kMost));
        };
        Own& own = captain.uniqueParameter;
        own.*power.most = number(power.mostKey, 1);
        own.*power.step = number(power.stepKey, 0);
        if (power.action == K::Renko) {
            own.renkoAddLimit = number("increment_max_renko_count_inturn", 0);
        }
    }
}

bool hasEatenEnough(const Actor& captain) {
    const SkillEffect* const gears = firstOfType(captain.leaderSkill.effects, K::Gear);
    return gears && captain.abnormalState.leaderSkillBindTurns <= 0 &&
           captain.uniqueParameter.mealsEaten >= gears->args.integer("meat_count");
}

bool canChangeGear(const Battle& battle, const Actor& captain, CaptainEffect action) {
    return ownEffect(battle, captain, action) &&
           nextForm(captain, action) != captain.uniqueAbnormalState.transformLevel;
}

void changeGear(Battle& battle, Actor& captain, CaptainEffect action, Outcome& outcome) {
    // Checked again here, because a swipe for Gear is let through by isPossible even when the
    // power is lacking. Then nothing changes.
    if (canChangeGear(battle, captain, action)) {
        captain.uniqueAbnormalState.transformLevel = nextForm(captain, action);
        takeForm(battle, captain, outcome);
    }
}

void loseGearPower(Actor& captain) {
    if (firstOfType(captain.leaderSkill.effects, K::Gear)) {
        // Only the counts are cleared; a form already taken stays until something else ends it.
        captain.uniqueParameter.mealsEaten = captain.uniqueParameter.gearCount = 0;
    }
}

void leaveGear(Battle& battle, Actor& captain, Outcome& outcome) {
    CharacterForm& form = captain.uniqueAbnormalState;
    const bool hasGears = has(battle, captain, K::Gear) || has(battle, captain, K::Renko);
    // Someone already himself is left alone, so repeated calls don't send him through takeForm
    // again.
    if (hasGears && form.transformLevel != ITSELF) {
        form.transformLevel = ITSELF;
        form.transformType = 0;
        form.tiredByTransform = false;
        takeForm(battle, captain, outcome);
    }
}

void countMeal(Battle& battle) {
    battle.field.allies.each([&battle](Actor& ally) {
        int& meals = ally.uniqueParameter.mealsEaten;
        // Meals count for each ally who isn't blown away, up to 999, whether or not he has gears.
        // Power comes on top for those who pass canGain.
        meals = ally.isBlownAway() ? meals : std::min(meals + 1, 999);
        if (canGain(battle, ally, K::Gear)) {
            gain(ally, K::Gear);
        }
    });
}

void gainPowerByTap(const Battle& battle, Actor& captain) {
    if (canGain(battle, captain, K::Gear)) {
        gain(captain, K::Gear);
    }
}

void gainPowerBySlot(Battle& battle, Slot slot) {
    if (slot != Slot::Wa || battle.field.isCombined()) {
        return;
    }
    battle.field.allies.each([&battle](Actor& ally) {
        Own& own = ally.uniqueParameter;
        // With a limit of 2 the third slot of a turn adds nothing. A slot uses up the limit even
        // when the count is already at its most.
        if (ownEffect(battle, ally, K::Renko) && canGain(battle, ally, K::Renko) &&
            own.renkoAddedThisTurn < own.renkoAddLimit) {
            ++own.renkoAddedThisTurn;
            gain(ally, K::Renko);
        }
    });
}

void drainPower(Battle& battle, Actor& captain, Outcome& outcome) {
    for (const Power& power : kPowers) {
        if (!has(battle, captain, power.action) || !isAtHome(captain) ||
            !isInStrongest(captain, power.action)) {
            continue;
        }
        int& count = captain.uniqueParameter.*power.count;
        // With a count of 5 and a step of 2 the strongest form goes 5, 3, 1, 0 and ends on the
        // third call. If it was entered with a count of 0, the first call ends it.
        count = std::max(0, count - captain.uniqueParameter.*power.step);
        if (count == 0) {
            leaveGear(battle, captain, outcome);
        }
    }
}

void drainPower(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) { drainPower(battle, ally, outcome); });
}

void payForPower(Battle& battle, Outcome& outcome) {
    constexpr const char* kShare = "reduce_hp_percent";
    eachAnswering(battle, K::Renko, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        // Passive skills without an owner, and effects that name no share, cost nothing.
        if (!skill.owner || !effect.source.args.has(kShare)) {
            return;
        }
        Actor& captain = *skill.owner.get();
        const TeamStatus& party = battle.field.status;
        // The price is a share of the party's full health, not of what is left, so it doesn't
        // shrink as the party is hurt.
        const int64_t price = scaled(party.totalMaxHp, effect.source.args.number(kShare));
        CharacterForm& form = captain.uniqueAbnormalState;
        // Strictly more is asked for, so that paying leaves something: at a price of 500 and 500
        // health nothing is paid and the captain tires instead. If he is tired already, nothing
        // more happens.
        if (party.teamHp > price) {
            payHealth(battle, captain, price, outcome);
        } else if (form.transformLevel != TIRED) {
            form.transformLevel = TIRED;
            form.tiredByTransform = true;
            takeForm(battle, captain, outcome);
        }
    });
}

}  // namespace Quest
