/*
 * Turns the words of a skill effect into a state that can lie on a side of the battle. fillState
 * runs three steps on one state: fill copies what the effect and its caster say, finish adds or
 * corrects fields that depend on the kind, and workOutValue derives a strength where the effect
 * has named none. The later steps read the kind, coefficient and targets that the earlier ones
 * have left, so the order matters. A few kinds also write straight into the field, to the team
 * status or to enemies. secondStrike builds its state apart from these steps.
 */
#include "battle/rules/StateContent.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/HealthStrength.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateFields.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

using K = StateKind;
using E = EffectType;

E contentTypeOf(const SkillEffect& effect) {
    return static_cast<E>(effect.type);
}

// What a state is worth that counts in the strength of who gives it.
void workOutValue(const Battle& battle, const Actor& user, const SkillEffect& effect,
                  AbnormalState& state) {
    // A value that the effect names itself wins; 0 means that none was named, and only then is one
    // derived from the caster.
    if (state.value != 0) {
        return;
    }
    switch (state.abnormalState) {
    case K::EnemyPoison:
    case K::EnemyDamageUpPoison:
    case K::AdditionalDamage:
    case K::SlotRateWithDamage:
    case K::TurnDamage:
    case K::EnemyTurnDamage:
    case K::Hunger:
    case K::TurnDamageMap:
        // Stocked damage replaces the caster's attack as the base and is capped before it is
        // scaled: a stock of 12000 with a maxValue of 10000 counts as 10000. maxValue must not be
        // negative, since clamp needs its bounds in order.
        state.value =
            scaled(contentTypeOf(effect) == E::StockedAdditionalDamage
                       ? std::clamp<int64_t>(user.status.totalStockDamage, 0, state.maxValue)
                       : attackWithoutStates(battle, user),
                   state.coefficient);
        break;
    case K::Regeneration:
    case K::SoulAbsorption:
        state.value = scaled(recoveryWithoutStates(battle, user), state.coefficient);
        break;
    case K::BaseAttackUp: state.value = baseAttackByHealth(battle, effect); break;
    // A share of the caster's base health, rounded up: 0.3 of 1001 gives 301.
    case K::LimitedDamage:
        state.value = static_cast<int64_t>(
            std::ceil(state.coefficient * static_cast<double>(user.parameter.baseMaxHealth)));
        break;
    default: break;
    }
}

// The caster's team, place and attribute are copied as they are now, so a later change of his
// attribute does not reach the state.
void fill(const Actor& user, const SkillEffect& effect, AbnormalState& state) {
    const Arguments& args = effect.args;
    state.isActive = true;
    state.casterTeam = user.team;
    state.casterIndex = user.originalSlotIndex;
    state.casterSkillId = skillBehind(user, effect);
    state.effectType = contentTypeOf(effect);
    state.attribute = args.has("unattributed") ? Attribute::None : user.attributeInForce();
    readState(effect, state);
    state.hpCondition = args.integer("hp_condition");
    // A state that lasts until enough damage is done needs a turn to be in force. That turn stays
    // at 1, because countDownStates passes over such states and countDownByDamage ends them.
    if (state.hpCondition > 0) {
        state.turn = 1;
    }
    const bool strengthens = contains(strengtheningStates(), state.abnormalState);
    state.overwriteable = strengthens && args.has("overwriteable");
    // One that piles up stays as far as it was expanded.
    state.pileupExpand |= strengthens && args.has("pileup_expand");
    state.armorPenetration = args.has("armor_penetration");
    // The caster's own place is added to the places already listed, it does not replace them.
    if (args.has("target_self") ||
        (contentTypeOf(effect) == E::Berserk && state.location == "all")) {
        state.whom.positions.insert(state.whom.positions.end(),
                                    {user.transform.column, user.transform.row});
    }
}

// Fields that only some states have.
void finish(BattleField& field, const Actor& user, const SkillEffect& effect,
            AbnormalState& state) {
    const Arguments& args = effect.args;
    switch (state.abnormalState) {
    // Kept so that undoDelay can later take back just as many turns as were added.
    case K::Delay: state.turnAtSet = state.left(); break;
    case K::DamageOverTimeCut: state.coefficient = std::clamp(state.coefficient, 0.0, 1.0); break;
    // Here turn holds uses, not turns: countDownByHits takes one off after the state was used.
    case K::CountedDamageCut:
    case K::CountedEvasion:
        state.turn =
            args.has("count") || contentTypeOf(effect) == E::DamageCut ? state.count : state.turn;
        break;
    // The uses are kept in stockCount; turn is merely held at 1, and countDownStates leaves it
    // alone.
    case K::CountedSkills:
        state.turn = 1;
        state.stockCount = state.count;
        break;
    case K::Evasion:
    case K::EnemyEvasion: state.coefficient = 1; break;
    // Both kinds share chainRateLimit, as an upper limit here and as a lower one in the next case,
    // so a reader must look at the kind too.
    case K::LowChainAttackDown: state.chainRateLimit = args.number("max_chain_rate"); break;
    case K::HighChainAttackDown: state.chainRateLimit = args.number("min_chain_rate"); break;
    // Makes countDownWaveStates count it, not countDownStates.
    case K::StockedHealing: state.isBattle = true; break;
    // The effect gives what is added, the state keeps a whole factor: 0.5 becomes 1.5.
    case K::StoredLastTap:
        state.turn = 1;
        state.coefficient += 1;
        state.maxCoefficient += 1;
        break;
    case K::CountDown: {
        constexpr int kMostSteps = 99;
        state.consumeHpRate = static_cast<float>(args.number("consume_hp_rate"));
        state.obliterateEffects = args.effects("obliterate_effects");
        state.disadvantageEffects = args.effects("disadvantage_effects");
        // A step without effects is skipped and leaves no gap. With three turns and only effects1
        // and effects3, the list has two entries and effects3 stands second.
        for (int step = 1; step <= std::min(state.turn, kMostSteps); ++step) {
            const std::string key = "effects" + std::to_string(step);
            if (args.has(key.c_str())) {
                state.countDownEffects.push_back(args.effects(key.c_str()));
            }
        }
        break;
    }
    // The order of the keys is the order of the entries, and -1 marks a key that the effect lacks,
    // so there are three entries in any case.
    case K::SlotFactorChange:
        state.coefficients.clear();
        for (const char* key :
             {"matched_coefficient", "disadvantage_coefficient", "default_coefficient"}) {
            state.coefficients.push_back(static_cast<float>(args.number(key, -1)));
        }
        break;
    case K::AttributeAndTypePlus: {
        const auto read = [&args](const char* key) {
            const std::vector<double> numbers = args.numbers(key);
            std::vector<float> plus(numbers.begin(), numbers.end());
            // Readers can count on three entries: a lone 5 becomes 5, 0, 0, and a fourth number is
            // dropped.
            plus.resize(3);
            return plus;
        };
        state.plusAttribute = read("plus_attribute");
        state.plusType = read("plus_type");
        break;
    }
    case K::SpecificIcon:
        state.specificIconEffects = args.effects("effects");
        state.specificIconOwner = user.originalSlotIndex;
        break;
    case K::TimingStreak:
        state.chainTiming = args.integers("chain_timing");
        state.streakTapTimingEffects = args.effects("effects");
        state.streakTapOwner = user.originalSlotIndex;
        break;
    case K::TurnDamageMap:
        // These lists live in the team status, not in the state, and replace what was there;
        // endWith empties them when the state ends. The sort is stable, so effects of equal order
        // keep the order in which they were written.
        for (const auto& [key, list] :
             {std::pair{"start_effects", &field.status.mapAfterAttackWaveStartEffects},
              {"end_effects", &field.status.mapAfterAttackTurnEndEffects}}) {
            *list = args.effects(key);
            std::ranges::stable_sort(*list, {}, [](const SkillEffect& each) {
                return infoOf(contentTypeOf(each)).order;
            });
        }
        state.startFileName = args.text("start_file_name");
        state.loopFileName = args.text("loop_file_name");
        state.endFileName = args.text("end_file_name");
        break;
    // Written to the enemies at once, with altTrademark holding the new attribute. affects needs
    // the targets that fill has set, and restoreAttributes undoes the change at the end.
    case K::EnemyAttributeChange:
        field.enemies.each([&](Actor& enemy) {
            if (affects(field, state, enemy) && !isExceeding(field, enemy)) {
                enemy.parameter.changedAttribute = static_cast<Attribute>(state.altTrademark);
            }
        });
        break;
    default: break;
    }
}

}  // namespace

int skillBehind(const Actor& user, const SkillEffect& effect) {
    return contentTypeOf(effect) == E::PileUpAttack
               ? static_cast<int>(effect.args.integer("id", -1))
               : user.skill.skillId;
}

// The value comes last, as it may only be derived once the effect's own value, coefficient and
// maxValue have been read.
void fillState(Battle& battle, const Actor& user, const SkillEffect& effect, AbnormalState& state) {
    fill(user, effect, state);
    finish(battle.field, user, effect, state);
    workOutValue(battle, user, effect, state);
}

AbnormalState secondStrike(const Battle& battle, const Actor& user, const SkillEffect& effect) {
    const Arguments& args = effect.args;
    AbnormalState strike;
    // Without a type of its own the second strike has that of the first.
    strike.effectType = static_cast<E>(args.integer("next_skill_type", effect.type));
    strike.effectFileName = args.text("next_file_name");
    strike.value = args.integer("next_value");
    strike.coefficient = args.number("next_coefficient");
    strike.percentCoefficient = args.number("next_percent_coefficient");
    strike.location = args.text("next_location");
    strike.attribute = args.has("next_unattributed") ? Attribute::None : user.attributeInForce();
    strike.isHigh = args.has("next_is_high");
    strike.isUseValueKey = args.has("next_is_use_value_key");
    strike.casterTeam = user.team;
    strike.casterIndex = user.originalSlotIndex;
    // As in workOutValue, 0 stands for no value named, and the caster's attack is scaled instead.
    if (strike.value == 0) {
        strike.value = scaled(attackWithoutStates(battle, user), strike.coefficient);
    }
    return strike;
}

}  // namespace Quest
