/*
 * Checks, uses and clears the three skills that act with an attack. A Row leads to the skill,
 * flag, mark and values of each, so that the same code serves them all. useSpecial binds row,
 * owner and attacker in a Use. applyAll then sends damage and ordinary skill effects to the
 * SkillEngine and has keepValue store the rest in battle.evaluators, where the rules for damage
 * and chain find it. These values last until forgetSpecials clears them.
 */
#include "battle/special/SpecialSkills.h"

#include <algorithm>
#include <array>
#include <set>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Defence.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Cooperations.h"

namespace Quest {
namespace {

struct Row {
    Special special;
    SkillKind kind;
    // Skill, flag and values are pointers to members, so a row names no particular actor or
    // battle: owner.*row.skill gives the skill of whoever is asked about.
    Skill Actor::*skill;
    bool Actor::*has;
    // Marks who has used it, for a turn.
    StateKind mark;
    SpecialValues Evaluators::*values;
    // One who has this potential is seen to have it.
    PotentialEffect potential;
};
constexpr std::array kRows{
    Row{Special::LastTap, SkillKind::LastTap, &Actor::lastTapSkill, &Actor::hasLastTapSkill,
        StateKind::LastTapUsed, &Evaluators::lastTap, PotentialEffect::LastTap},
    Row{Special::Rush, SkillKind::Rush, &Actor::rushAttack, &Actor::hasRushAttack,
        StateKind::RushUsed, &Evaluators::rush, PotentialEffect::Rush},
    Row{Special::SuperCooperation, SkillKind::SuperCooperation, &Actor::superCooperation,
        &Actor::hasSuperCooperation, StateKind::SuperCooperationUsed, &Evaluators::superCooperation,
        PotentialEffect::SuperCooperation},
};

const Row& rowOf(Special special) {
    // Each value of Special must have a row, since the result is dereferenced without asking
    // whether one was found.
    return *std::ranges::find(kRows, special, &Row::special);
}

// ---- effects ----

enum EffectKind {
    // These are compared with effect.type as it comes from the data, so the order is fixed. They
    // run from 1 for DAMAGE to 10 for BASE_ATTACK_BY_HEALTH, and a new one belongs at the end.
    DAMAGE = 1,
    ATTACK,
    EXTRA_DAMAGE,
    CHAIN_LIMIT,
    CHAIN_MULTIPLIER,
    CHAIN_ADDITION,
    STRIKES_ALL,
    SKILL_EFFECT,
    BASE_ATTACK,
    BASE_ATTACK_BY_HEALTH,
};

struct Use {
    Battle& battle;
    // The owner has the skill, the attacker strikes with it. States and damage go by the attacker,
    // and the two may be different actors.
    Actor& owner;
    Actor& attacker;
    const Row& row;
    Outcome& outcome;

    SpecialValues& values() const { return battle.evaluators.*row.values; }
};

bool mark(const Use& use, StateKind kind) {
    if (hasAllAdvantages(use.battle)) {
        return false;
    }
    const BattleField& field = use.battle.field;
    const AbnormalState& state = field.status.state(kind);
    SkillEffect effect;
    effect.args.set("turn", "1");
    // Whoever has it for himself has struck with it.
    if (state.whom.targetSelf && !affects(field, state, use.attacker)) {
        effect.args.set("force", "1");
    }
    // The whole attack of a last tap or rush is for the attacker alone. That of a super
    // cooperation isn't narrowed to him.
    if (kind == StateKind::WholeAttack && use.row.special != Special::SuperCooperation) {
        effect.args.set("target_self", "1");
    }
    return setState(use.battle, use.attacker, effect, kind, use.outcome);
}

// A status other than these three gives 0 and so adds nothing to the sum.
int64_t strengthOf(const Use& use, const Actor& ally, const std::string& status) {
    const Battle& battle = use.battle;
    // Captains ask for the turn's taps.
    const Tap tap{.tapResults = battle.taps.tapResults, .tapAttributes = battle.taps.tapAttributes};
    return status == "stamina"   ? ally.parameter.maxHealth
           : status == "healing" ? recoveryWithStates(battle, ally)
           : status == "attack"  ? attackWithStates(battle, ally, &tap, nullptr,
                                                    use.row.special == Special::SuperCooperation)
                                 : 0;
}

// Without a coefficient the value is added as it stands. Otherwise the strengths of all allies
// meant are summed first and scaled once: 1000 and 500 go in as 1500. If both target_self and
// target_owner are there, an ally must be attacker and owner in one to count.
int64_t attackAdded(const Use& use, const Arguments& arguments) {
    if (!arguments.has("coefficient")) {
        return arguments.integer("value");
    }
    int64_t sum = 0;
    use.battle.field.allies.each([&](const Actor& ally) {
        const bool isMeant = (!arguments.has("target_self") || &ally == &use.attacker) &&
                             (!arguments.has("target_owner") || &ally == &use.owner);
        sum += isMeant ? strengthOf(use, ally, arguments.text("status_type")) : 0;
    });
    return scaled(sum, arguments.number("coefficient"));
}

// The first form that fits wins: a share of the target's health, then a fixed value, then a share
// of the damage already dealt. An attacker without a target adds 0 by the first.
int64_t damageAdded(const Use& use, const Arguments& arguments) {
    if (arguments.has("percent_coefficient")) {
        const Actor* const target = use.attacker.target.get();
        const int64_t health = target ? target->parameter.health : 0;
        return shareAfterCut(use.battle, scaled(health, arguments.number("percent_coefficient")),
                             health);
    }
    if (!arguments.has("coefficient")) {
        return arguments.integer("value");
    }
    const DamageTally& tally = use.battle.taps.attackDamage;
    // A super cooperation goes by the whole damage, whatever types or attributes are named.
    if (use.row.special == Special::SuperCooperation) {
        return scaled(tally.total, arguments.number("coefficient"));
    }
    const std::vector<int> types = arguments.integers("character_types");
    const std::vector<int> attributes = arguments.integers("trademarks");
    // Only the first attribute of the list is used, and the first type goes before it. An
    // attribute outside the table falls back to the total, which keeps the index in range.
    const bool isByAttribute = !attributes.empty() && attributes.front() >= 0 &&
                               static_cast<size_t>(attributes.front()) < tally.byAttribute.size();
    const int64_t damage =
        !types.empty()
            ? tally
                  .byType[static_cast<size_t>(typeIndex(static_cast<CharacterType>(types.front())))]
        : isByAttribute ? tally.byAttribute[static_cast<size_t>(attributes.front())]
                        : tally.total;
    return scaled(damage, arguments.number("coefficient"));
}

int64_t baseAttackByHealth(const Battle& battle, const Arguments& arguments) {
    const std::vector<double> health = arguments.numbers("health_range");
    const std::vector<double> value = arguments.numbers("value_range");
    // Each range needs exactly two numbers, otherwise nothing is added.
    if (health.size() != 2 || value.size() != 2) {
        return 0;
    }
    const auto now = static_cast<double>(battle.evaluators.healthAtTap);
    // Between the two ends the value runs in a straight line and stays level outside them. For
    // health 1000 to 3000 and values 200 to 600, a health of 2000 gives a share of 0.5 and so 400,
    // one of 500 gives 200, and one of 3500 gives 600. A range whose ends are equal or reversed
    // becomes a step at the second number, which also avoids dividing by 0.
    const double share = now >= health[1] || health[0] >= health[1]
                             ? static_cast<double>(now >= health[1])
                             : std::max(0.0, (now - health[0]) / (health[1] - health[0]));
    return scaled(1, value[0] + (value[1] - value[0]) * share);
}

// Values need the mark of the skill first; while the party can have no more good states there is
// none.
bool keepValue(const Use& use, const SkillEffect& effect) {
    const bool isMarked = use.battle.field.status.isInForce(use.row.mark);
    // The first value sets the mark, and those after it find it in force. If it can't be set the
    // value isn't stored either, and the caller shows no gain.
    if (!isMarked && !mark(use, use.row.mark)) {
        return false;
    }
    const Arguments& arguments = effect.args;
    const auto coefficient = static_cast<float>(arguments.number("coefficient"));
    SpecialValues& values = use.values();
    switch (effect.type) {
    // Values are set and not summed, so of two effects of the same kind the later one stays.
    case ATTACK: values.additionalAttack = attackAdded(use, arguments); break;
    case EXTRA_DAMAGE: values.additionalDamage = damageAdded(use, arguments); break;
    case CHAIN_LIMIT: values.chainLimit = coefficient; break;
    case CHAIN_MULTIPLIER: values.chainMultiplier = coefficient; break;
    case CHAIN_ADDITION: values.chainAddition = coefficient; break;
    case BASE_ATTACK: values.baseAttack = arguments.integer("value"); break;
    case BASE_ATTACK_BY_HEALTH:
        // A super cooperation doesn't know it.
        values.baseAttackByHealth = use.row.special == Special::SuperCooperation
                                        ? 0
                                        : baseAttackByHealth(use.battle, arguments);
        break;
    default: break;
    }
    return true;
}

std::vector<SpecialGain> applyAll(const Use& use, const std::vector<SkillEffect>& effects) {
    std::vector<SpecialGain> gains;
    std::vector<SkillEffect> ofSkills;
    SkillEngine engine(use.battle);
    for (const SkillEffect& effect : effects) {
        // Damage goes to the engine at once, each effect in a use of its own, so the effects after
        // it in the list find it done. It is not listed among the gains.
        if (effect.type == DAMAGE) {
            engine.use(
                use.attacker,
                {.kind = use.row.kind, .effects = std::span(&effect, 1), .countsDamage = true},
                use.outcome);
        } else if (effect.type == STRIKES_ALL) {
            if (mark(use, StateKind::WholeAttack)) {
                gains.push_back({effect.type});
            }
        } else if (effect.type == SKILL_EFFECT) {
            // The copy takes on the type of the ordinary skill effect that it wraps, since the
            // engine and cameOf need that one. The gain keeps the outer type.
            ofSkills.push_back(effect);
            ofSkills.back().type = static_cast<int>(effect.args.integer("effect_type"));
            gains.push_back({effect.type, cameOf(use.battle, use.attacker, ofSkills.back())});
        } else if (keepValue(use, effect)) {
            gains.push_back({effect.type});
        }
    }
    // Used together and after the loop, when all values and marks of the list have been dealt
    // with.
    if (!ofSkills.empty()) {
        engine.use(use.attacker, {.kind = use.row.kind, .effects = ofSkills}, use.outcome);
    }
    return gains;
}

void applyOf(const std::vector<Actor*>& fellows, const Use& use, std::vector<SpecialGain>& gains) {
    std::set<int> seen;
    // The effects of every fellow are used, but an effect type shows up only once among the gains.
    for (Actor* const fellow : fellows) {
        // Aims for him, since he may not have struck yet.
        const AimWithoutSkill aim(use.battle, *fellow, {});
        const std::vector<SkillEffect>& effects = fellow->fellowEffect.effects;
        for (const SkillEffect& effect : effects) {
            // The order of the two tests matters: a type for which this fellow finds no target
            // isn't noted as seen, so a later fellow can still show it.
            if (findsTarget(use.battle, *fellow, effect) && seen.insert(effect.type).second) {
                gains.push_back({SKILL_EFFECT, cameOf(use.battle, *fellow, effect)});
            }
        }
        SkillEngine(use.battle)
            .use(*fellow, {.kind = use.row.kind, .effects = effects}, use.outcome);
    }
}

// What it does with the tap that its owner has got. Of a rush those that name the place of its tap,
// else those that name none, else all.
std::vector<SkillEffect> specialEffects(const Actor& owner, Special special) {
    const std::vector<SkillEffect>& all = (owner.*rowOf(special).skill).effects;
    if (special != Special::Rush) {
        return all;
    }
    std::vector<SkillEffect> meant;
    std::vector<SkillEffect> unnamed;
    for (const SkillEffect& effect : all) {
        if (!effect.args.has("tap_level")) {
            // Places count from 1 and tapOrder from 0. If the effects name places 1 and 3, an
            // owner with tapOrder 2 gets only the one for 3. With tapOrder 1 none is named and
            // none unnamed, so he gets both.
            unnamed.push_back(effect);
        } else if (effect.args.integer("tap_level") == owner.status.tapOrder + 1) {
            meant.push_back(effect);
        }
    }
    return !meant.empty() ? meant : !unnamed.empty() ? unnamed : all;
}

}  // namespace

bool isSpecialReady(const Battle& battle, const Actor& owner, Special special) {
    // A last tap asks isUnhindered where the other two ask isFree. A rush is also out of the
    // question while the field is combined.
    const bool mayAct = special == Special::LastTap ? isUnhindered(owner) : isFree(owner);
    return owner.*rowOf(special).has && mayAct &&
           !(special == Special::Rush && battle.field.isCombined()) &&
           isSpecialPossible(battle, owner, special);
}

std::vector<SpecialGain> useSpecial(Battle& battle, Actor& owner, Actor& attacker, Special special,
                                    Outcome& outcome) {
    const Use use{battle, owner, attacker, rowOf(special), outcome};
    const Together together(battle);
    // Asked first: fellows whom the skill itself frees come too late for it.
    const std::vector<Actor*> fellows =
        special == Special::SuperCooperation ? fellowsOf(battle, owner) : std::vector<Actor*>{};
    std::vector<SpecialGain> gains = applyAll(use, specialEffects(owner, special));
    applyOf(fellows, use, gains);
    // The potential is looked for in the attacker, not in the owner of the skill.
    if (has(battle, attacker, use.row.potential)) {
        noteActed(&outcome, &attacker, SkillKind::Potential);
    }
    // The effects may have changed the chain, so the value shown is worked out anew once they have
    // all been applied.
    battle.taps.shownChainValue = chainValue(battle, battle.taps.chainFactor);
    return gains;
}

void forgetSpecials(Battle& battle) {
    for (const Row& row : kRows) {
        battle.evaluators.*row.values = {};
    }
    // This drops isUsed as well, so usedRushInTurn says no from here on until another rush is
    // planned or begun.
    battle.evaluators.rushRun = {};
    battle.field.allies.each(
        [](Actor& ally) { ally.status.lastTapPlanned = ally.status.lastTapUsed = false; });
}

}  // namespace Quest
