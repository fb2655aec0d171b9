/*
 * Leads each supporter's skill through its states, from Armed over Pending and Shown to Ended.
 * supportedNow makes those Pending whose conditions hold, endSupport lets one act and leaves him
 * Shown, and endSupportTerm ends him when his term is over. Between these, noteSkillOfSupported
 * and noteEnemySkill record on the supporter what he has seen, and forgetEnemySkills takes the
 * latter back. Exceed skills of the allies carry marks that are raised and settled along the way.
 * supportStrike stands apart and answers a single strike.
 */
#include "battle/passives/SupportSkills.h"

#include <algorithm>
#include <utility>

#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/EffectChanges.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "battle/rules/TimingWorth.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"

namespace Quest {
namespace {

// Goes by the slot the ally had originally, not by where he stands now. Null means that nobody is
// there or that he has no support skill. The supporter can be changed even through a const battle,
// which wouldSupport needs.
Actor* supporterOf(const Battle& battle, const Actor& ally) {
    const Actor* const supporter = battle.field.supports.at(ally.originalSlotIndex);
    return supporter && supporter->hasSupportSkill ? const_cast<Actor*>(supporter) : nullptr;
}

bool hasEffect(const Actor& supporter, SupporterEffect type) {
    return firstOfType(supporter.supportSkill.effects, type);
}

// All his effects share their conditions.
bool isReady(const Battle& battle, const Actor& ally) {
    // As the conditions are shared, the first effect speaks for all; a supporter listed here must
    // therefore have at least one.
    return std::ranges::any_of(battle.evaluators.supporters, [&](const PassiveSkill& skill) {
        return skill.owner->supportedActor.get() == &ally &&
               conditionsHold(battle, skill.effects.front(), &ally);
    });
}

template <class Visit>
void eachWaiting(const Actor& supporter, PassiveConditionType type, const Visit& visit) {
    for (const SkillCondition& condition : supporter.supportSkill.conditions) {
        if (condition.is(type)) {
            const Arguments& arguments = condition.args;
            visit(arguments.integers(arguments.has("trigger_skill_types") ? "trigger_skill_types"
                                                                          : "trigger_skill_type"));
        }
    }
}

// An empty list of types waits for any skill, but the skill must have an effect: with nothing in
// used the answer is false even then.
bool awaitsSkill(const Actor& supporter, const std::vector<SkillEffect>& used) {
    bool isAwaited = false;
    eachWaiting(supporter, PassiveConditionType::SupporterSawSkill,
                [&](const std::vector<int>& types) {
                    isAwaited |= std::ranges::any_of(used, [&types](const SkillEffect& effect) {
                        return types.empty() || contains(types, effect.type);
                    });
                });
    return isAwaited;
}

// Some come only for a captain, others for anybody else: what they see otherwise doesn't count.
bool fitsCaptaincy(const Actor& ally, const Actor& supporter) {
    // Looks for the condition that shuts this ally out. A leader whose supporter has IsNoCaptain
    // doesn't fit; one whose supporter names neither condition does.
    const PassiveConditionType unfit = ally.parameter.isLeader ? PassiveConditionType::IsNoCaptain
                                                               : PassiveConditionType::IsCaptain;
    return !firstOfType(supporter.supportSkill.conditions, unfit);
}

// Exceed skills ask whether supporters have answered.
void markExceeds(Battle& battle, int Skill::*mark) {
    // Lifts a mark from 0 to 1 and leaves a 2 as it is. This goes to all allies who aren't blown
    // away, not just to the supported one.
    battle.field.allies.each([mark](Actor& ally) {
        if (!ally.isBlownAway()) {
            for (Skill* const skill :
                 {&ally.exceedAttributeSkill, &ally.exceedTypeSkill, &ally.exceedMultipleSkill}) {
                skill->*mark = std::max(1, skill->*mark);
            }
        }
    });
}

// What exceed skills have waited for has been seen.
void settleExceeds(Battle& battle) {
    // Turns marks above 0 into 2, so 1 is seen and 2 is answered. A mark of 0 stays, as nothing
    // was seen.
    battle.field.allies.each([](Actor& ally) {
        for (Skill* const skill :
             {&ally.exceedAttributeSkill, &ally.exceedTypeSkill, &ally.exceedMultipleSkill}) {
            for (int* const mark :
                 {&skill->usedSupportSkillUsedSkillType, &skill->usedSupportSkillTakedSkillType}) {
                *mark = *mark > 0 && !ally.isBlownAway() ? 2 : *mark;
            }
        }
    });
}

// Effects that hurt the party or change its health: after these its bonuses stay as they are.
bool changesHealth(const SkillEffect& effect) {
    constexpr int kTypes[]{4, 5, 6, 7, 23, 27, 28, 105, 183};
    return contains(kTypes, effect.type);
}

// What the supporter does once, as an effect of his member's.
std::vector<SkillEffect> broughtBy(const Battle& battle, const Actor& supporter) {
    std::vector<SkillEffect> brought;
    for (const SkillEffect& source : supporter.supportSkill.effects) {
        if (source.is(SupporterEffect::SkillEffect) && source.args.has("skill_type")) {
            // Works on a copy, so the supporter's own effect keeps its type and can be brought
            // again.
            SkillEffect effect = source;
            effect.type = static_cast<int>(source.args.integer("skill_type"));
            brought.push_back(changedByCaptains(battle, supporter, std::move(effect)));
        }
    }
    return brought;
}

bool canAct(Battle& battle, const Actor& ally, const SkillEffect& effect) {
    // What only harms its user needs nobody else.
    constexpr int kHarmful[]{52, 125, 126, 196};
    return contains(kHarmful, effect.type) || findsTarget(battle, ally, effect);
}

// Whether the party's bonuses are to be weighed anew.
bool actOnce(Battle& battle, const Actor& supporter, Actor& ally, Outcome& outcome) {
    // Each effect is aimed and asked anew in its turn, after the earlier ones have acted. Its
    // entry goes into the outcome before what it does. One effect that acts and changes health is
    // enough to make the result false; one that can't act has no say in it.
    const Together together(battle);
    bool refreshes = true;
    for (const SkillEffect& effect : broughtBy(battle, supporter)) {
        const AimWithoutSkill aim(battle, ally, effect);
        if (canAct(battle, ally, effect)) {
            outcome.entries.push_back(cameOf(battle, ally, effect));
            SkillEngine(battle).apply(ally, effect, outcome, true);
            refreshes &= !changesHealth(effect);
        }
    }
    return refreshes;
}

bool suffersFromAny(const Battle& battle, const Actor& enemy, const PassiveEffect& effect) {
    return std::ranges::any_of(effect.badStates, [&](StateKind state) {
        // None stands for a kind without a counterpart and mustn't be looked up.
        const StateKind same = infoOf(state).same;
        return suffersFrom(battle.field, enemy, state) ||
               (same != StateKind::None && suffersFrom(battle.field, enemy, same));
    });
}

}  // namespace

// Lists the allies whose supporters are Pending, in the order of their places, and turns Armed
// ones Pending on the way. One who is Pending already is listed again at each call until
// endSupport takes him. At the start those with a SkillEffect are left out; later nobody is listed
// once the party's health is gone.
std::vector<Actor*> supportedNow(Battle& battle, bool isAtStart) {
    std::vector<Actor*> supported;
    TeamStatus& party = battle.field.status;
    for (int place = 0; place < Party::PLACES && (isAtStart || party.teamHp > 0); ++place) {
        Actor* const ally = battle.field.allies.at(place);
        Actor* const supporter =
            ally && !ally->isBlownAway() ? supporterOf(battle, *ally) : nullptr;
        if (!supporter || (isAtStart && hasEffect(*supporter, SupporterEffect::SkillEffect))) {
            continue;
        }
        // Has to come before isReady, so that a skill seen by a supporter who doesn't fit isn't
        // counted for him.
        if (!fitsCaptaincy(*ally, *supporter)) {
            supporter->supportSkill.usedSkillTypeConditionResult = false;
        }
        SupportState& state = supporter->supportSkill.supportState;
        if (state == SupportState::Armed && isReady(battle, *ally)) {
            state = SupportState::Pending;
            if (supporter->supportSkill.usedSkillTypeConditionResult) {
                markExceeds(battle, &Skill::usedSupportSkillUsedSkillType);
            }
        }
        if (state == SupportState::Pending) {
            supported.push_back(ally);
        }
    }
    // Once set this stays set here; an empty list at the start doesn't set it.
    party.supportWaveConditionChecked |= !isAtStart && supported.empty();
    return supported;
}

Actor* nextSupported(Battle& battle) {
    const std::vector<Actor*> supported = supportedNow(battle);
    return supported.empty() ? nullptr : supported.front();
}

bool canSupport(Battle& battle, Actor& ally) {
    const Actor* const supporter = supporterOf(battle, ally);
    if (!supporter) {
        return false;
    }
    // The tapped target is only borrowed for the question and has to be given back below. A
    // supporter who brings no effects can always come.
    const WeakPointer<Actor> aim = std::exchange(ally.target, battle.taps.targetActor);
    const std::vector<SkillEffect> brought = broughtBy(battle, *supporter);
    const bool can =
        brought.empty() || std::ranges::any_of(brought, [&](const SkillEffect& effect) {
            return canAct(battle, ally, effect);
        });
    ally.target = aim;
    return can;
}

bool wouldSupport(Battle& battle, const Actor& ally, const std::vector<SkillEffect>& used) {
    Actor* const supporter = supporterOf(battle, ally);
    if (!supporter || supporter->supportSkill.supportState != SupportState::Armed ||
        !awaitsSkill(*supporter, used)) {
        return false;
    }
    // His other conditions are asked as if the skill had been used.
    bool& hasUsed = supporter->supportSkill.usedSkillTypeConditionResult;
    // The flag is put back before returning, as this only asks and must not let the supporter
    // come.
    const bool before = std::exchange(hasUsed, true);
    const bool would = isReady(battle, ally);
    hasUsed = before;
    return would;
}

void endSupport(Battle& battle, Actor& ally, Outcome& outcome) {
    Actor* const supporter = supporterOf(battle, ally);
    if (!supporter || supporter->supportSkill.supportState != SupportState::Pending) {
        return;
    }
    // Shown comes before the effects act, so a second call for the same ally returns at once. If
    // two are Pending and the first ends what the second waits for, the second becomes Shown
    // without acting, and the bonuses are still weighed anew.
    supporter->supportSkill.supportState = SupportState::Shown;
    settleExceeds(battle);
    // The one before him may have ended what he has come for.
    const bool refreshes = !isReady(battle, ally) || actOnce(battle, *supporter, ally, outcome);
    endSupportTerm(battle, SupportTerm::Once, outcome);
    if (refreshes) {
        refreshBonuses(battle, outcome);
    }
}

// Ends only those who are Shown and have this term. Of what they leave behind, just the two
// stamina effects call for new bonuses, once after all have ended.
void endSupportTerm(Battle& battle, SupportTerm term, Outcome& outcome) {
    bool refreshes = false;
    battle.field.allies.each([&](const Actor& ally) {
        Actor* const supporter = supporterOf(battle, ally);
        if (supporter && supporter->supportSkill.supportState == SupportState::Shown &&
            supporter->supportSkill.supportTerm == term) {
            supporter->supportSkill.supportState = SupportState::Ended;
            refreshes |= hasEffect(*supporter, SupporterEffect::BaseStamina) ||
                         hasEffect(*supporter, SupporterEffect::OwnStaminaAdded);
        }
    });
    if (refreshes) {
        refreshBonuses(battle, outcome);
    }
}

// Overwrites what was seen before: a later skill that isn't awaited sets the flag back to false.
void noteSkillOfSupported(Battle& battle, Actor& user) {
    if (Actor* const supporter = supporterOf(battle, user)) {
        supporter->supportSkill.usedSkillTypeConditionResult =
            awaitsSkill(*supporter, battle.memory.latestSkill.effects);
    }
}

void noteEnemySkill(Battle& battle) {
    const std::vector<EffectType>& applied = battle.memory.appliedEnemyEffects;
    // Who waits for burns waits for the worse ones, too.
    const auto isAwaited = [](const std::vector<int>& types, EffectType type) {
        // An empty list waits for nothing here, unlike in awaitsSkill. A list with Burn alone
        // accepts SuperBurn, but one with SuperBurn alone doesn't accept Burn.
        const auto has = [&types](EffectType each) { return contains(types, each); };
        return has(type) || (type == EffectType::SuperBurn && has(EffectType::Burn));
    };
    battle.field.allies.each([&](const Actor& ally) {
        Actor* const supporter = ally.isBlownAway() ? nullptr : supporterOf(battle, ally);
        if (!supporter || supporter->supportSkill.supportTargetStateTaken) {
            return;
        }
        eachWaiting(*supporter, PassiveConditionType::SupporterSawEnemysSkill,
                    [&](const std::vector<int>& types) {
                        if (std::ranges::any_of(
                                applied, [&](EffectType type) { return isAwaited(types, type); })) {
                            supporter->supportSkill.supportTargetStateTaken = true;
                            markExceeds(battle, &Skill::usedSupportSkillTakedSkillType);
                        }
                    });
    });
    // Must stay last, because applied refers to this very list. Clearing it keeps the same effects
    // from being seen again next time.
    battle.memory.appliedEnemyEffects.clear();
}

// Without an ally this goes for all supporters, otherwise for his alone.
void forgetEnemySkills(Battle& battle, Actor* ally) {
    battle.field.allies.each([&](const Actor& each) {
        Actor* const supporter = ally && ally != &each ? nullptr : supporterOf(battle, each);
        if (!supporter) {
            return;
        }
        PassiveSkillState& skill = supporter->supportSkill;
        if (skill.supportState == SupportState::Armed ||
            skill.supportState == SupportState::Pending) {
            // Reads the flag before it is cleared below. A Pending supporter who had seen an
            // enemy's skill goes back to Armed; one who is Pending without that stays so.
            skill.supportState =
                skill.supportTargetStateTaken ? SupportState::Armed : skill.supportState;
            skill.supportTargetStateTaken = false;
        }
    });
}

// Each effect asks anew what the enemy suffers from, after earlier ones have ended states, so a
// supporter is noted only if something he could end is still there.
void supportStrike(Battle& battle, Actor& ally, Actor& enemy, Timing timing, Outcome& outcome) {
    eachAnswering(battle, SupporterEffect::BreakBarrier,
                  [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                      if (skill.owner->supportedActor.get() == &ally &&
                          accepts(effect.tapTiming.value_or(0), timing) &&
                          suffersFromAny(battle, enemy, effect) &&
                          (effect.isForAll || reaches(battle.field, effect.whom, enemy, &ally))) {
                          noteActed(&outcome, skill.owner.get(), SkillKind::Support);
                          endStatesOf(battle, ally, effect.source, enemy, outcome);
                      }
                  });
}

}  // namespace Quest
