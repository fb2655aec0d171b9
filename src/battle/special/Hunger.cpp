/*
 * Keeps the hunger of captains with the Hungry effect, and changes their form or captain's skill
 * when it begins or ends. fillUp sets turnsUntilHungry at the start, and countDownHunger then
 * either feeds, if hasEaten was set, or takes a turn off. A meal also sets extraLeaderSkillTurns,
 * which a later countdown runs out. resetHunger puts both back, while nextHungry and hungryTarget
 * choose who strikes and whom.
 */
#include "battle/special/Hunger.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Forms.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

// Marks an ally without the effect; resetHunger leaves him alone.
constexpr int kNever = -1;

int turnsWithout(const Battle& battle, const Actor& captain) {
    int turns = 0;
    for (const PassiveEffect& effect :
         battle.evaluators.captains[captain.originalSlotIndex].effects) {
        if (effect.type == static_cast<int>(CaptainEffect::Hungry)) {
            // The longest of several effects counts: 3 and 5 turns give 5. One without turns gives
            // 0.
            turns = std::max(turns, effect.turns.value_or(0));
        }
    }
    return turns;
}

bool getsHungry(const Battle& battle, const Actor& ally) {
    return ally.hasCaptainMark() && has(battle, ally, CaptainEffect::Hungry) &&
           ally.abnormalState.leaderSkillBindTurns <= 0 && !ally.isBlownAway();
}

// An exchange that is about to end hands the captain's place back first.
bool isAboutToReturn(const Battle& battle, const Actor& ally) {
    return ally.slotIndex != ally.originalSlotIndex &&
           battle.field.status.state(StateKind::CaptainExchange).left() == 1;
}

// He looks the same, but his captain's skill is another one.
void changeSkill(Battle& battle, Actor& captain, Outcome& outcome) {
    restoreForm(battle, captain);
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
}

void feed(Battle& battle, Actor& captain, Outcome& outcome) {
    // Has to be read before the turns are filled up, since hunger depends on them.
    const bool wasHungry = captain.isHungry();
    captain.status.turnsUntilHungry = turnsWithout(battle, captain);
    // The next countdown without a meal brings this to 0 and takes the other skill away again.
    captain.uniqueAbnormalState.extraLeaderSkillTurns = 1;
    wasHungry ? takeForm(battle, captain, outcome) : changeSkill(battle, captain, outcome);
}

}  // namespace

void fillUp(const Battle& battle, Actor& ally) {
    ally.status.turnsUntilHungry =
        has(battle, ally, CaptainEffect::Hungry) ? turnsWithout(battle, ally) : kNever;
}

void countDownHunger(Battle& battle, Outcome& outcome) {
    // Reading the flag clears it, so a meal counts for one countdown only.
    const bool isFed = std::exchange(battle.memory.hasEaten, false);
    bool isHeard = false;
    battle.field.allies.each([&](Actor& ally) {
        int& extra = ally.uniqueAbnormalState.extraLeaderSkillTurns;
        int& turns = ally.status.turnsUntilHungry;
        const bool counts = getsHungry(battle, ally) && !isAboutToReturn(battle, ally);
        // In a turn with a meal nobody counts down, neither hunger nor the extra skill.
        if (isFed) {
            if (counts) {
                isHeard |= ally.isHungry();
                feed(battle, ally, outcome);
            }
            return;
        }
        // With extra at 1, wasFed is true and 0 is left; at 0 it is false and stays 0.
        const bool wasFed = std::exchange(extra, std::max(0, extra - 1)) > 0;
        const bool wasHungry = ally.isHungry();
        if (counts && !wasHungry && ally.uniqueAbnormalState.toyTurns <= 0) {
            // Stopping at 0 matters, as one less would be kNever.
            turns = std::max(0, turns - 1);
        }
        // Hunger may begin in the very turn in which the extra skill ends. Then takeForm alone is
        // called, and changeSkill is left for the case where hunger hasn't changed.
        if (ally.isHungry() != wasHungry) {
            isHeard = true;
            takeForm(battle, ally, outcome);
        } else if (wasFed && extra == 0) {
            changeSkill(battle, ally, outcome);
        }
    });
    // One cue serves for all captains. A meal is heard only if someone was hungry, not if it
    // merely came early.
    if (isHeard) {
        outcome.entries.push_back(Cue{isFed ? CueKind::Fed : CueKind::GotHungry});
    }
}

void resetHunger(Battle& battle, Actor& captain, Outcome& outcome) {
    int& turns = captain.status.turnsUntilHungry;
    if (turns == kNever) {
        return;
    }
    // Read before the refill, which may end the hunger; afterwards it couldn't be told whether the
    // form has to change.
    const bool wasHungry = captain.isHungry();
    turns = turnsWithout(battle, captain);
    const bool wasFed = std::exchange(captain.uniqueAbnormalState.extraLeaderSkillTurns, 0) > 0;
    if (wasHungry) {
        takeForm(battle, captain, outcome);
    } else if (wasFed) {
        changeSkill(battle, captain, outcome);
    }
}

Actor* nextHungry(const Battle& battle) {
    const auto isNext = [](const Actor& ally) {
        // Whoever strikes needs a tapOrder of 0 or more, or he would be found again.
        return ally.isHungry() && ally.isOnField() && ally.status.tapOrder < 0;
    };
    return const_cast<Actor*>(battle.field.allies.find(isNext));
}

Actor* hungryTarget(Battle& battle) {
    if (Actor* const locked = lockedTarget(battle)) {
        return locked;
    }
    std::vector<Actor*> standing;
    battle.field.enemies.each([&standing](Actor& enemy) {
        if (enemy.isStanding()) {
            standing.push_back(&enemy);
        }
    });
    // A number is drawn only when no target is locked and an enemy stands, so the other cases
    // leave the random sequence as it was.
    return standing.empty() ? nullptr
                            : standing[static_cast<size_t>(
                                  battle.random.below(static_cast<int>(standing.size())))];
}

}  // namespace Quest
