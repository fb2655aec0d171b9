/*
 * Decides which effects of the captains' and the ship's skills are in force, and answers the
 * battle's questions about them, from chain and timing to immunity and cures. setUpCaptains()
 * reads the skills into battle.evaluators and has to run before the questions make sense.
 * Questions about one place find the skill through skillAt(), the others walk the skills with
 * eachSkill() or eachActing(), and isActing() judges by silence, conditions and attacks already
 * made. A skill without an owner is the ship's. Functions that take an outcome also note there
 * whose skill acted.
 */
#include "battle/passives/CaptainSkills.h"

#include <algorithm>
#include <array>
#include <optional>

#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/States.h"
#include "battle/special/CaptainPower.h"

namespace Quest {
namespace {

// The ship has none of these.
constexpr std::array kOfCaptainsOnly{
    CaptainEffect::AttackByKillTurns, CaptainEffect::AttackByHealing, CaptainEffect::SoulAbsorption,
    CaptainEffect::BombReduction,     CaptainEffect::BaseHealing,     CaptainEffect::BaseStamina};

// Null for a place out of range or without an ally, so callers have to check. The ship's skill is
// found even if it has no effects.
const PassiveSkill* skillAt(const Battle& battle, int place) {
    if (place == SHIP_PLACE) {
        return &battle.evaluators.ship;
    }
    const auto& captains = battle.evaluators.captains;
    return place >= 0 && place < static_cast<int>(captains.size()) && captains[place].owner
               ? &captains[place]
               : nullptr;
}

bool acts(const Battle& battle, const PassiveSkill& skill, CaptainTrigger trigger) {
    return std::ranges::any_of(skill.effects, [&](const PassiveEffect& effect) {
        return effect.trigger == trigger &&
               isActing(battle, skill, effect, static_cast<CaptainEffect>(effect.type));
    });
}

// A captain who is bound has his say at the battle's start, unless it is his skill that is.
bool isHeard(const Battle& battle, const Actor* owner, CaptainTrigger trigger) {
    // No owner means the ship, which has a bind of its own.
    if (!owner) {
        return !battle.field.status.isInForce(StateKind::ShipBind);
    }
    return owner->hasCaptainMark() && !owner->isBlownAway() &&
           (trigger == CaptainTrigger::BattleStart ? owner->abnormalState.leaderSkillBindTurns <= 0
                                                   : !isSilenced(*owner));
}

// Of a skill's effects of a type the last one that acts counts, and never less than 1.
double lastCoefficient(const Battle& battle, const PassiveSkill& skill, CaptainEffect type) {
    // The last one replaces those before it, even if it is smaller: 2 followed by 1.5 gives 1.5. A
    // lone 0.8 is raised to 1.
    double coefficient = 1;
    for (const PassiveEffect& effect : skill.effects) {
        if (effect.type == static_cast<int>(type) && effect.coefficient &&
            isActing(battle, skill, effect, type)) {
            coefficient = *effect.coefficient;
        }
    }
    return std::max(1.0, coefficient);
}

}  // namespace

// A bind of the captain's skill silences him in any case. Being held does so only if he is neither
// hungry nor a toy.
bool isSilenced(const Actor& captain) {
    return captain.abnormalState.leaderSkillBindTurns > 0 ||
           (captain.isHeld() && !captain.isHungry() && captain.uniqueAbnormalState.toyTurns <= 0);
}

// Doesn't ask whom the effect touches; callers add reaches() where that matters. An effect that
// ends with the attack is over once its owner has attacked, but for the ship, which has no owner,
// it goes on.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              CaptainEffect) {
    const Actor* const owner = skill.owner.get();
    return isHeard(battle, owner, effect.trigger) && conditionsHold(battle, effect, owner) &&
           !(effect.endsWithAttack && owner && owner->status.hasAttacked);
}

// Adds at most one entry for each pair of owner and kind, so it may be called for every effect
// that acts. A null outcome means nobody wants to know. A null owner is noted as well, as an entry
// without an actor.
void noteActed(Outcome* outcome, const Actor* owner, SkillKind kind) {
    const auto isNoted = [=](const auto& entry) {
        const Acted* const acted = std::get_if<Acted>(&entry);
        return acted && acted->kind == kind && acted->actor.get() == owner;
    };
    if (outcome && std::ranges::none_of(outcome->entries, isNoted)) {
        outcome->entries.emplace_back(Acted{const_cast<Actor*>(owner), kind});
    }
}

// The first skill in the walk's order wins. The share is of the party's full health, so
// conditionHp of 3000 out of 12000 asks the effect about 0.25.
const PassiveSkill* grantedBy(const Battle& battle, CaptainEffect type) {
    const TeamStatus& party = battle.field.status;
    const double share =
        static_cast<double>(party.conditionHp) / static_cast<double>(party.totalMaxHp);
    const PassiveSkill* granting = nullptr;
    eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        granting = !granting && effect.health.holds(share) ? &skill : granting;
    });
    return granting;
}

bool acts(const Battle& battle, int place, CaptainTrigger trigger) {
    const PassiveSkill* const skill = skillAt(battle, place);
    return skill && acts(battle, *skill, trigger);
}

bool anyActs(const Battle& battle, CaptainTrigger trigger) {
    // The walk goes on after a hit, but the flag then spares the remaining skills the check.
    bool isAny = false;
    eachSkill(battle, CaptainEffect::None,
              [&](const PassiveSkill& skill) { isAny = isAny || acts(battle, skill, trigger); });
    return isAny;
}

// Goes by trigger and reach; unlike acts() it doesn't ask isActing() itself.
bool covers(const Battle& battle, int place, CaptainTrigger trigger, const Actor& actor) {
    const PassiveSkill* const skill = skillAt(battle, place);
    return skill && std::ranges::any_of(skill->effects, [&](const PassiveEffect& effect) {
               return effect.trigger == trigger && reaches(battle, *skill, effect, actor);
           });
}

bool has(const Battle& battle, const Actor& actor, CaptainEffect type) {
    const PassiveSkill* const skill = skillAt(battle, actor.originalSlotIndex);
    // The index alone isn't enough, as another actor may have the same one. The owner has to be
    // this very actor.
    return skill && skill->owner.get() == &actor && firstOfType(skill->effects, type);
}

// The first effect of the type whose conditions are met, or null. It asks conditionsHold() and not
// isActing(), so silence isn't looked at here. The pointer leads into the skill's own list and
// must not be kept beyond the next setUpCaptains(), which replaces that list.
const PassiveEffect* ownEffect(const Battle& battle, const Actor& captain, CaptainEffect type) {
    const PassiveSkill* const skill = skillAt(battle, captain.originalSlotIndex);
    if (!skill || skill->owner.get() != &captain) {
        return nullptr;
    }
    const auto effect = std::ranges::find_if(skill->effects, [&](const PassiveEffect& each) {
        return each.type == static_cast<int>(type) && conditionsHold(battle, each, &captain);
    });
    return effect == skill->effects.end() ? nullptr : &*effect;
}

float attributeInfluence(const Battle& battle, const Actor& attacker, Outcome* outcome) {
    // Empty is not the same as 1: beside captains who make 2, a ship of 1 gives 2 * 1 * 2 = 4, but
    // no ship gives 2.
    std::optional<float> ofCaptains;
    std::optional<float> ofShip;
    const PassiveSkill* last = nullptr;
    eachActing(battle, CaptainEffect::Influence, [&](const auto& skill, const auto& effect) {
        const auto coefficient = static_cast<float>(effect.coefficient.value_or(0));
        // Only the first effect of each skill counts.
        if (coefficient == 0 || last == &skill || !reaches(battle, skill, effect, attacker)) {
            return;
        }
        // Set only when an effect counts, so one with a coefficient of 0 or out of reach doesn't
        // use up its skill's chance. It relies on a skill's effects coming one after another.
        last = &skill;
        if (skill.owner) {
            noteActed(outcome, skill.owner.get(), SkillKind::Captain);
        }
        // Captains multiply among themselves and so do the ship's: 1.5 and 2 make 3.
        std::optional<float>& influence = skill.owner ? ofCaptains : ofShip;
        influence = coefficient * influence.value_or(1);
    });
    if (!ofShip) {
        return ofCaptains.value_or(1);
    }
    // The ship counts one of them twice; quests are balanced with that.
    return ofCaptains ? *ofCaptains * (*ofShip * *ofCaptains) : *ofShip * *ofShip;
}

// Only captains count here, the ship's effects are passed over. The first captain who reaches the
// attacker settles it and is the only one noted.
bool influencesAll(const Battle& battle, const Actor& attacker, Outcome* outcome) {
    bool doesSo = false;
    eachActing(battle, CaptainEffect::InfluenceAll, [&](const auto& skill, const auto& effect) {
        if (!doesSo && skill.owner && reaches(battle, skill, effect, attacker)) {
            doesSo = true;
            noteActed(outcome, skill.owner.get(), SkillKind::Captain);
        }
    });
    return doesSo;
}

float chainRate(const Battle& battle, Outcome& outcome) {
    // The skills multiply: 1.5 and 2 give 3. As lastCoefficient() is at least 1, no skill can
    // lower the rate.
    double rate = 1;
    eachSkill(battle, CaptainEffect::None, [&](const PassiveSkill& skill) {
        const double own = lastCoefficient(battle, skill, CaptainEffect::ChainRateUp);
        rate *= own;
        if (own > 1) {
            noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
        }
    });
    return static_cast<float>(rate);
}

int64_t timingLevel(const Battle& battle, const Actor& actor) {
    // Levels add up over all skills: one of 2 upwards and one of 3 downwards give -1.
    int64_t level = 0;
    const auto add = [&](CaptainEffect type, int sign) {
        eachActing(battle, type, [&](const auto& skill, const auto& effect) {
            level += reaches(battle, skill, effect, actor) ? sign * effect.value.value_or(0) : 0;
        });
    };
    add(CaptainEffect::TimingLevelUp, 1);
    add(CaptainEffect::TimingLevelDown, -1);
    return level;
}

void noteTimingLevel(const Battle& battle, bool isWorse, Outcome& outcome) {
    eachActing(battle, isWorse ? CaptainEffect::TimingLevelUp : CaptainEffect::TimingLevelDown,
               [&](const PassiveSkill& skill, const PassiveEffect&) {
                   // noteActed() drops repeats, so several captains leave one entry for the
                   // party's captain, and the ship one without an actor.
                   noteActed(&outcome, skill.owner ? battle.field.captain() : nullptr,
                             SkillKind::Captain);
               });
}

double overLimitFactor(const Battle& battle) {
    double factor = 1;
    eachSkill(battle, CaptainEffect::None, [&](const PassiveSkill& skill) {
        // Here the strongest skill counts instead of the product: 1.5 and 2 give 2.
        factor = std::max(factor, lastCoefficient(battle, skill, CaptainEffect::OverLimitDamage));
    });
    return factor;
}

bool cancelsImmunity(const Battle& battle, StateKind state, Outcome* outcome) {
    bool doesSo = false;
    eachActing(battle, CaptainEffect::CancelImmunity, [&](const auto& skill, const auto& effect) {
        // The owner is asked for first because he is dereferenced below. With no attacker given,
        // the effect has to reach its own captain.
        if (skill.owner && means(effect.badStates, state) &&
            reaches(battle, skill, effect, *skill.owner.get())) {
            doesSo = true;
            noteActed(outcome, skill.owner.get(), SkillKind::Captain);
        }
    });
    return doesSo;
}

int turnsCured(const Battle& battle, const Actor& user, StateKind state, int turns,
               Outcome* outcome) {
    // Such a number is handed back as it is, so captains add nothing to a cure that takes off no
    // turns.
    if (turns < 1) {
        return turns;
    }
    int more = 0;
    eachActing(battle, CaptainEffect::ObliterateOnTurns,
               [&](const auto& skill, const auto& effect) {
                   // An effect that names no states helps against any. A cure of 2 turns with
                   // effects of 1 and 3 takes off 6.
                   if (skill.owner && reaches(battle, skill, effect, user) &&
                       (effect.badStates.empty() || means(effect.badStates, state))) {
                       more += effect.turns.value_or(0);
                       noteActed(outcome, skill.owner.get(), SkillKind::Captain);
                   }
               });
    return turns + more;
}

float chainAddition(const Battle& battle, const Actor& tapped, Outcome* outcome) {
    float sum = 0;
    // Only taps on allies add to the chain.
    if (tapped.team != Team::Allies) {
        return sum;
    }
    const auto add = [&](SkillKind kind) {
        // The kind is copied because the callback is used after add() has returned; the sum is
        // shared by both walks.
        return [&, kind](const PassiveSkill& skill, const PassiveEffect& effect) {
            const auto own = static_cast<float>(effect.coefficient.value_or(0));
            if (own > 0) {
                sum += own;
                noteActed(outcome, skill.owner.get(), kind);
            }
        };
    };
    eachActing(battle, CaptainEffect::ChainAddition, add(SkillKind::Captain));
    eachActing(battle, MemberEffect::ChainAddition, add(SkillKind::Member));
    return sum;
}

void setUpCaptains(Battle& battle) {
    Evaluators& evaluators = battle.evaluators;
    for (int place = 0; place < Party::PLACES; ++place) {
        PassiveSkill& skill = evaluators.captains[place];
        Actor* const ally = battle.field.allies.at(place);
        // Whose attack it weakens stays, however often captains change in a turn.
        skill = PassiveSkill{.owner = ally, .weakened = skill.weakened};
        if (!ally || !ally->leaderSkillEnabled) {
            continue;
        }
        skill.effects = readPassives(PassiveFamily::Captain, ally->leaderSkill.effects,
                                     ally->leaderSkill.conditions);
        // Sized by the effects in the skill's data, not by those read into skill.effects.
        ally->leaderSkill.autoActivateSkillDone.resize(ally->leaderSkill.effects.size());
        readPower(*ally, skill);
        // The highest count among the effects that go by kill turns, whether or not their
        // conditions are met: 3 and 5 give 5. It starts from 0 so that a former skill's count
        // doesn't linger.
        int& mostKills = ally->abnormalState.killTurnMax;
        mostKills = 0;
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.type == static_cast<int>(CaptainEffect::AttackByKillTurns)) {
                mostKills = std::max(mostKills, effect.count.value_or(0));
            }
        }
    }
    const SkillData& ship = battle.quest.shipSkill;
    evaluators.ship.effects = readPassives(PassiveFamily::Captain, ship.effects, ship.conditions);
    // They are taken out on reading because later steps, such as rowOf(), go by type and don't
    // tell the ship from a captain.
    std::erase_if(evaluators.ship.effects, [](const PassiveEffect& effect) {
        return contains(kOfCaptainsOnly, static_cast<CaptainEffect>(effect.type));
    });
}

}  // namespace Quest
