/*
 * Builds the lists of members', potential and supporters' passives and decides which of their
 * effects act at the moment. setUpMembers() fills these lists in battle.evaluators from the
 * allies, and has(), passesBarriers() and chargeStep() rely on them, while owns() reads the
 * actor's own data. Each family has its isActing() with its own rules about who is held, bound or
 * blown away. isLucky() takes its draws from numbers fixed for the quest, so the same question in
 * the same situation gets the same answer.
 */
#include "battle/passives/MemberSkills.h"

#include <algorithm>

#include "battle/data/FirstOfType.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// These types act even while their owner is held; see isActing() for members.
bool actsAtStart(MemberEffect type) {
    return type == MemberEffect::BaseStamina || type == MemberEffect::EffectualAttribute ||
           type == MemberEffect::StartSlot || type == MemberEffect::SkillTurnsDownAtStart;
}

// What some potential skills need besides.
bool hasOccasion(const Battle& battle, const Actor& owner, PotentialEffect type) {
    switch (type) {
    case PotentialEffect::AttackUpWhenHurt: return battle.field.status.wasAngered;
    case PotentialEffect::BaseAttackByHealing: return healedFor(battle) > 0;
    case PotentialEffect::LastTap: return owner.hasLastTapSkill;
    case PotentialEffect::SuperCooperation: return owner.hasSuperCooperation;
    case PotentialEffect::Rush: return owner.hasRushAttack;
    case PotentialEffect::FellowEffect: return owner.hasFellowEffect;
    default: return true;
    }
}

// The part that no captain can waive. Being held stops an owner except for SkillTurnsDown with a
// value, where a value of 0 counts as well, since only its presence is asked. The state
// NoPotentialSkills stops all of them while it has a turn left.
bool isAble(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect) {
    const Actor* const owner = skill.owner.get();
    const bool isFree =
        effect.type == static_cast<int>(PotentialEffect::SkillTurnsDown) && effect.value;
    return owner && !owner->isBlownAway() && (!owner->isHeld() || isFree) &&
           battle.field.status.state(StateKind::NoPotentialSkills).turn < 1;
}

void add(std::vector<PassiveSkill>& skills, PassiveFamily family, Actor& owner, int slot,
         const PassiveSkillState& state) {
    if (!state.effects.empty()) {
        PassiveSkill& skill = skills.emplace_back();
        skill.owner = &owner;
        skill.slot = slot;
        skill.effects = readPassives(family, state.effects, state.conditions);
    }
}

// Who strikes a group harder strikes those, too, that count as it in this quest.
void addSubGroups(const Battle& battle, PassiveSkill& skill) {
    for (PassiveEffect& effect : skill.effects) {
        // A copy, because the loop adds to effect.groups. It also keeps mappings from chaining:
        // with group 5 named, a mapping of 5 to 9 adds 9, but one of 9 to 12 adds nothing.
        const std::vector<int> named = effect.groups;
        for (const EnemyCharacterMapping& mapping : battle.quest.enemyCharacterMappings) {
            if (std::ranges::find_first_of(mapping.subCharacterGroupIds, named) !=
                mapping.subCharacterGroupIds.end()) {
                effect.groups.push_back(mapping.characterGroupId);
            }
        }
    }
}

void readUses(Actor& member) {
    for (PassiveSkillState& state : member.memberSkills) {
        // Gives each effect its entry, also those without a count, so that both lists share their
        // indices.
        state.memberSkillSaveData.resize(state.effects.size());
        for (size_t i = 0; i < state.effects.size(); ++i) {
            const SkillEffect& effect = state.effects[i];
            MemberSkillUses& uses = state.memberSkillSaveData[i];
            if (!effect.args.has("use_count")) {
                continue;
            }
            const auto count = static_cast<int>(effect.args.integer("use_count"));
            if (effect.is(MemberEffect::ShortenEnemyState)) {
                // The limit is written anew on each reading, but what is left is filled in only
                // while it is negative. A count of 3 of which 1 remains therefore stays 1 when the
                // skills are read again, and one used up stays 0.
                uses.limit = count;
            } else if (uses.left < 0) {
                uses.left = count;
            }
        }
    }
}

void readReboots(Actor& member) {
    for (const PassiveSkillState& state : member.potentialSkills) {
        for (const SkillEffect& effect : state.effects) {
            const auto type = static_cast<PotentialEffect>(effect.type);
            if (type == PotentialEffect::Reboot || type == PotentialEffect::RebootToo) {
                // Without an argument it is 1. If several effects set it, the last one wins, not
                // the largest.
                member.status.rebootMax = static_cast<int>(effect.args.integer("max", 1));
            }
        }
    }
}

}  // namespace

// Serves twice: hasOccasion() lets BaseAttackByHealing act only above 0, and bonusByHealing()
// takes the size of the bonus from the same amount.
int64_t healedFor(const Battle& battle) {
    const TeamStatus& party = battle.field.status;
    return battle.marks.firstAttackRequested ? party.healedBeforeAttack : party.healedSinceAttack;
}

// Whoever bears a captain mark has no acting member skill. A bind stops all types, even those of
// actsAtStart(), which are excused only from being held.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              MemberEffect type) {
    const Actor* const owner = skill.owner.get();
    return owner && owner->memberSkillEnabled && !owner->hasCaptainMark() &&
           !owner->isBlownAway() && owner->abnormalState.memberSkillBindTurns <= 0 &&
           (!owner->isHeld() || actsAtStart(type)) && conditionsHold(battle, effect, owner);
}

// Asks no occasion, unlike isActing() for potential skills.
bool canResist(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect) {
    return isAble(battle, skill, effect) && conditionsHold(battle, effect, skill.owner.get());
}

// isAble() comes first because it rules out a missing owner, who is dereferenced right after.
// TimingHealing may also act with its conditions unmet if a captain grants it; healingByTap() asks
// again to tell the two cases apart.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              PotentialEffect type) {
    return isAble(battle, skill, effect) && hasOccasion(battle, *skill.owner.get(), type) &&
           (conditionsHold(battle, effect, skill.owner.get()) ||
            (type == PotentialEffect::TimingHealing &&
             grantedBy(battle, CaptainEffect::TimingHealingToo)));
}

// The owner is the supporter, but being blown away and the conditions are asked of the member he
// supports. Without such a member nothing acts.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              SupporterEffect) {
    const Actor* const owner = skill.owner.get();
    const Actor* const member = owner ? owner->supportedActor.get() : nullptr;
    return member && !member->isBlownAway() && owner->hasSupportSkill &&
           owner->supportSkill.supportState != SupportState::None &&
           owner->supportSkill.supportState != SupportState::Ended &&
           conditionsHold(battle, effect, member);
}

bool isLucky(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
             const Actor* attacker, int bonus) {
    const std::vector<int>& numbers = battle.quest.persistRandoms;
    // An effect without a rate is certain, and so is any effect if the quest brings no numbers.
    if (!effect.rate || numbers.empty()) {
        return true;
    }
    // Each skill and effect of a character draws for itself, and so does each strike of a rush.
    constexpr int kStep = 7;
    // With persistRandom 4, slot 1 and effect place 2 this is 4 + 7 * (7 + 2) = 67. An attacker
    // with tapOrder 0 and no strikes yet makes it 68. Two effects of one character keep different
    // places as long as a skill has no more than seven effects.
    const int place =
        std::max(0, skill.owner->abnormalState.persistRandom) +
        kStep * (skill.slot * kStep + effect.place) +
        (attacker ? attacker->status.tapOrder + 1 + battle.evaluators.rushRun.strikes : 0);
    // A rate of 30 and a bonus of 20 make 50: a number of 49 succeeds, 50 doesn't. At 0 no number
    // from 0 up can succeed.
    const float chance = std::clamp(*effect.rate + static_cast<float>(bonus), 0.0f, 100.0f);
    return static_cast<float>(numbers[place % numbers.size()]) < chance;
}

bool has(const Battle& battle, const Actor& actor, MemberEffect type) {
    bool isThere = false;
    eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect&) {
        isThere = isThere || skill.owner.get() == &actor;
    });
    return isThere;
}

bool has(const Battle& battle, const Actor& actor, PotentialEffect type) {
    bool isThere = false;
    eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect&) {
        isThere = isThere || skill.owner.get() == &actor;
    });
    return isThere;
}

bool owns(const Actor& actor, PotentialEffect type) {
    return std::ranges::any_of(actor.potentialSkills, [type](const PassiveSkillState& skill) {
        return firstOfType(skill.effects, type) != nullptr;
    });
}

// Tries the passives that act by themselves first. Only if none reaches the actor does a captain's
// grant matter, and then isAble() alone decides, so that conditions are passed over.
bool passesBarriers(const Battle& battle, const Actor& actor, Outcome* outcome) {
    constexpr PotentialEffect kType = PotentialEffect::BarrierPenetration;
    bool passes = false;
    const auto ask = [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        if (reaches(battle, skill, effect, actor)) {
            passes = true;
            noteActed(outcome, skill.owner.get(), SkillKind::Potential);
        }
    };
    eachActing(battle, kType, ask);
    const PassiveSkill* const captain =
        passes ? nullptr : grantedBy(battle, CaptainEffect::BarrierPenetration);
    if (captain) {
        for (const PassiveSkill& skill : battle.evaluators.potentials) {
            for (const PassiveEffect& effect : skill.effects) {
                if (effect.type == static_cast<int>(kType) && isAble(battle, skill, effect)) {
                    ask(skill, effect);
                }
            }
        }
    }
    // The captain is noted only if his grant made the difference.
    if (captain && passes) {
        noteActed(outcome, captain->owner.get(), SkillKind::Captain);
    }
    return passes;
}

int chargeStep(const Battle& battle, const Actor& actor, Outcome& outcome) {
    int64_t step = 1;
    eachActing(battle, MemberEffect::ChargeStep,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // Taking 1 for a missing value also makes it sure that there is one to read
                   // below.
                   if (effect.value.value_or(1) > 1 && reaches(battle, skill, effect, actor)) {
                       // The largest step counts, not the sum: 2 and 3 give 3. The owner of the
                       // smaller one is noted all the same.
                       step = std::max(step, *effect.value);
                       noteActed(&outcome, skill.owner.get(), SkillKind::Member);
                   }
               });
    constexpr int64_t kMost = 99;
    // Capped while still 64 bits wide, so the cast can't overflow.
    return static_cast<int>(std::min(step, kMost));
}

void setUpMembers(Battle& battle) {
    Evaluators& evaluators = battle.evaluators;
    // Emptied first, or reading the skills again would list each one twice.
    evaluators.members.clear();
    evaluators.potentials.clear();
    evaluators.supporters.clear();
    battle.field.allies.each([&](Actor& ally) {
        readUses(ally);
        readReboots(ally);
        // The slot counts skills without effects too, although add() leaves them out. isLucky()
        // picks its number by slot, so closing the gaps would change the draws.
        int slot = 0;
        for (const PassiveSkillState& state : ally.memberSkills) {
            add(evaluators.members, PassiveFamily::Member, ally, slot++, state);
        }
        slot = 0;
        for (const PassiveSkillState& state : ally.potentialSkills) {
            add(evaluators.potentials, PassiveFamily::Potential, ally, slot++, state);
        }
        // Supporters are found by the ally's original slot, and each has just one skill, hence
        // slot 0.
        Actor* const supporter = battle.field.supports.at(ally.originalSlotIndex);
        if (supporter && supporter->hasSupportSkill) {
            add(evaluators.supporters, PassiveFamily::Supporter, *supporter, 0,
                supporter->supportSkill);
        }
    });
    for (PassiveSkill& skill : evaluators.supporters) {
        addSubGroups(battle, skill);
    }
}

}  // namespace Quest
