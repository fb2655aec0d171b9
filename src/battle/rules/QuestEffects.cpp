/*
 * Works the quest's own effects into the numbers of the player's characters: map, character boost,
 * board game, supporters, trail and ship. The with...() functions take a value and return the new
 * one, so the caller chains them and settles their order. Those for map and boost go through
 * each(), which picks effects by type number and asks reaches() whether the character is meant.
 * Board game and supporters ask isSupported() instead. chargeByQuest() works on the allies
 * themselves and fills their skills and gauges.
 */
#include "battle/rules/QuestEffects.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/data/Contains.h"
#include "battle/data/EffectNumbers.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// The types of map effects and boosts. A quantity has two: the second matches a character only when
// all its types are listed.
struct Types {
    int containing;
    // Stays at -1 for a quantity that has a single type number.
    int matching = -1;
};
// This range has to cover the second numbers in typesOf(). reaches() sees nothing but the effect's
// type and tells by it whether all of a character's types must be listed.
constexpr int kFirstMatching = 10;
constexpr int kLastMatching = 12;
constexpr Types kSkillTurns{13};
constexpr Types kSkillDamage{14};
constexpr Types kInfluenceAll{15};
constexpr Types kSuperChange{16};
constexpr Types kVersus{17};
constexpr Types typesOf(Strength strength) {
    switch (strength) {
    case Strength::Attack: return {7, 10};
    case Strength::Healing: return {8, 11};
    default: return {9, 12};
    }
}

constexpr int kMostCharge = 99;

// Whether another one of a character's place passes, who stood there or can come.
template <class Test>
bool isAnyForm(const Battle& battle, const Actor& actor, const Test& test) {
    return std::ranges::any_of(otherPersonsOf(battle, actor),
                               [&test](const CharacterRecord* other) { return test(*other); });
}

// An empty list names nobody, and then the other forms aren't walked through. Otherwise one listed
// form is enough, even if the character on the field isn't listed.
bool isNamed(const Battle& battle, const Actor& actor, const std::vector<int>& ids) {
    return !ids.empty() && (contains(ids, actor.parameter.characterId) ||
                            isAnyForm(battle, actor, [&ids](const CharacterRecord& form) {
                                return contains(ids, form.characterId);
                            }));
}

bool isOfAllItsTypes(const BattleField& field, const Actor& actor, const std::vector<int>& types) {
    // The main type must be listed in any case; a missing second type does no harm. With only type
    // 1 listed, a character of types 1 and 2 fails, and one of type 1 alone passes.
    const CharacterType sub = subTypeInForce(field, actor);
    return contains(types, typeInForce(field, actor)) &&
           (sub == CharacterType::None || contains(types, sub));
}

bool reaches(const Battle& battle, const SkillEffect& effect, const Actor& actor) {
    const EffectNumbers& whom = EffectNumbers::of(effect.args);
    const bool needsAll = effect.type >= kFirstMatching && effect.type <= kLastMatching;
    // One of the three is enough: a listed attribute reaches the character whatever its types are,
    // and so does a listed id.
    return contains(whom.trademarks, actor.attributeInForce()) ||
           (needsAll ? isOfAllItsTypes : isOfType)(battle.field, actor, whom.characterTypes) ||
           isNamed(battle, actor, whom.characterIds);
}

// Calls with the number of each effect of the types that has one and reaches the character.
template <class Number, class Use>
void each(const Battle& battle, const std::vector<SkillEffect>& effects, Types types,
          std::optional<Number> EffectNumbers::*which, const Actor& actor, const Use& use) {
    // Effects come in the order of the list, and each that fits is used, so several add up or
    // multiply. The member pointer chooses between value and coefficient: an effect that has both
    // is met once by the adding function and once by the multiplying one.
    for (const SkillEffect& effect : effects) {
        if (effect.type == types.containing || effect.type == types.matching) {
            const std::optional<Number>& number = EffectNumbers::of(effect.args).*which;
            if (number && reaches(battle, effect, actor)) {
                use(*number);
            }
        }
    }
}

bool isAlly(const Actor& actor) {
    return actor.team == Team::Allies;
}

// Some characters feel a type of map less, or more; null for all others.
const double* shareOf(const Actor& actor, int mapType) {
    // A pointer, so that a share of 0 stays different from having no share at all.
    return EffectNumbers::of(actor.parameter.mapEffectResistances).shareOf(mapType);
}

// A boost may be for certain characters; for none it is for all.
bool isBoosted(const Battle& battle, const Actor& actor) {
    const CharacterBoost& boost = battle.quest.characterBoost;
    if (boost.mapTypes.empty() && boost.characterGroups.empty() && boost.characterIds.empty()) {
        return true;
    }
    // Groups of other forms count only while the character is changed and not a toy. Ids don't
    // depend on this: isNamed() below looks at the other forms in any case.
    const bool isChanged = actor.uniqueAbnormalState.changeCharacterTurns > 0 &&
                           actor.uniqueAbnormalState.toyTurns <= 0;
    // One match is enough. For the map types it counts that the character has a share for one of
    // them, not how great it is.
    return contains(boost.characterGroups, actor.parameter.characterGroupId) ||
           (isChanged && isAnyForm(battle, actor,
                                   [&boost](const CharacterRecord& form) {
                                       return contains(boost.characterGroups,
                                                       form.characterGroupId);
                                   })) ||
           isNamed(battle, actor, boost.characterIds) ||
           std::ranges::any_of(boost.mapTypes,
                               [&actor](int type) { return shareOf(actor, type) != nullptr; });
}

int64_t boosted(const Battle& battle, const Actor& actor, Types types, int64_t value) {
    if (isAlly(actor) && isBoosted(battle, actor)) {
        // Each factor works on the result of the one before, with the fraction cut off in between.
        // Two factors of 1.5 make 101 first 151, then 226, while 2.25 at once would give 227.
        each(battle, battle.quest.characterBoost.effects, types, &EffectNumbers::coefficient, actor,
             [&value](double factor) { value = scaled(value, factor); });
    }
    return value;
}

// Whom supporters and the board game strengthen: everybody, unless they name somebody.
bool isSupported(const BattleField& field, const EffectNumbers& whom, const Actor& actor) {
    // Attribute or type is enough. Ids aren't asked here, unlike in reaches().
    return !whom.isForSome || contains(whom.trademarks, actor.attributeInForce()) ||
           isOfType(field, actor, whom.characterTypes);
}

int64_t supported(const BattleField& field, const Arguments& args, const Actor& actor,
                  int64_t value) {
    const EffectNumbers& effect = EffectNumbers::of(args);
    return effect.coefficient && isSupported(field, effect, actor)
               ? scaled(value, *effect.coefficient)
               : value;
}

int trailBuff(const Battle& battle, const Actor& actor) {
    const auto place = static_cast<size_t>(actor.attributeInForce());
    const std::vector<int>& buffs = battle.quest.trademarkBuffs;
    // An attribute beyond the end of the list has no buff.
    return place < buffs.size() ? buffs[place] : 0;
}

}  // namespace

// The results of criteria() are dropped here; the call itself is what matters. The allies must be
// on the field by now, since their resistances are read too. A further list of effects that hits
// will ask for belongs in here as well.
void readQuestEffects(const Battle& battle) {
    const QuestData& quest = battle.quest;
    for (const auto* const effects :
         {&quest.mapEffect.loop.effects, &quest.characterBoost.effects,
          &quest.vinclaSupportEffect.effects, &quest.allianceSupportEffect.effects}) {
        for (const SkillEffect& effect : *effects) {
            effect.args.criteria();
        }
    }
    for (const MapGameEffect& effect : quest.mapGameEffect.effects) {
        effect.args.criteria();
    }
    battle.field.allies.each(
        [](const Actor& ally) { ally.parameter.mapEffectResistances.criteria(); });
}

int64_t resisted(const Actor& actor, int mapType, int64_t value) {
    const double* const share = shareOf(actor, mapType);
    // The share is what is still felt, not what is kept off: 200 with a share of 0.25 becomes 50.
    // Without a share the value stays as it is.
    return share ? scaled(value, *share) : value;
}

int64_t withMapAdded(const Battle& battle, const Actor& actor, Strength strength, int64_t value) {
    const MapEffect& map = battle.quest.mapEffect;
    if (!isAlly(actor)) {
        return value;
    }
    // Only a value that the map has touched is kept at 1 or more. 100 with -300 at a share of 0.5
    // would be -50 and becomes 1; an untouched 0 stays 0.
    bool isReached = false;
    each(battle, map.loop.effects, typesOf(strength), &EffectNumbers::value, actor,
         [&](int64_t added) {
             value += resisted(actor, map.mapType, added);
             isReached = true;
         });
    return isReached ? std::max<int64_t>(1, value) : value;
}

int64_t withMapMultiplied(const Battle& battle, const Actor& actor, Strength strength,
                          int64_t value) {
    const MapEffect& map = battle.quest.mapEffect;
    if (isAlly(actor)) {
        const double* const share = shareOf(actor, map.mapType);
        each(battle, map.loop.effects, typesOf(strength), &EffectNumbers::coefficient, actor,
             [&](double factor) {
                 // Who resists it wholly isn't struck by it, either.
                 const double felt = share ? *share * factor : factor;
                 // The first comparison matters where both are 0: a map factor of 0 still brings
                 // the value to 0. With a factor of 1.5, a share of 0 leaves 200 at 200, and a
                 // share of 0.5 makes it 150.
                 value = scaled(value, felt == factor ? factor : felt == 0 ? 1 : felt);
             });
    }
    return value;
}

int64_t withBoostAdded(const Battle& battle, const Actor& actor, Strength strength, int64_t value) {
    if (isAlly(actor) && isBoosted(battle, actor)) {
        // No least value is set here, unlike in withMapAdded(), so a negative addition can bring
        // the sum below 1.
        each(battle, battle.quest.characterBoost.effects, typesOf(strength), &EffectNumbers::value,
             actor, [&value](int64_t added) { value += added; });
    }
    return value;
}

int64_t withBoostMultiplied(const Battle& battle, const Actor& actor, Strength strength,
                            int64_t value) {
    return boosted(battle, actor, typesOf(strength), value);
}

int64_t withSkillBoost(const Battle& battle, const Actor& actor, int64_t damage) {
    return boosted(battle, actor, kSkillDamage, damage);
}

bool boostInfluencesAll(const Battle& battle, const Actor& actor) {
    const auto& effects = battle.quest.characterBoost.effects;
    return isAlly(actor) &&
           std::ranges::any_of(effects,
                               [&](const SkillEffect& effect) {
                                   return effect.type == kInfluenceAll.containing &&
                                          reaches(battle, effect, actor);
                               }) &&
           isBoosted(battle, actor);
}

int64_t withEventEffects(const Battle& battle, const Actor& actor, Strength strength,
                         int64_t value) {
    if (!isAlly(actor)) {
        return value;
    }
    // The board game and the supporters count attack, stamina and healing in this order.
    const int type = strength == Strength::Attack ? 1 : strength == Strength::Stamina ? 2 : 3;
    for (const MapGameEffect& effect : battle.quest.mapGameEffect.effects) {
        value =
            effect.statusId == type ? supported(battle.field, effect.args, actor, value) : value;
    }
    // A coefficient of 0 means that there is no intruder's effect; multiplying by it would wipe
    // out the value.
    if (const double intruder = battle.quest.mapGameIntrusionEffect.coefficient; intruder > 0) {
        value = scaled(value, intruder);
    }
    const SupportBuff& player = battle.quest.vinclaSupportEffect;
    // The player's supporters come before the alliance's. As fractions are cut off after each
    // factor, another order could change the result.
    for (const SupportBuff* buff : {&player, &battle.quest.allianceSupportEffect}) {
        for (const SkillEffect& effect : buff->effects) {
            value =
                effect.type == type ? supported(battle.field, effect.args, actor, value) : value;
        }
    }
    const int percent = trailBuff(battle, actor);
    // The percentage is a change, not a share: 25 makes 400 into 500, and -10 makes it 360.
    return percent == 0 ? value : scaled(value, percent / 100.0 + 1);
}

// Factors aren't multiplied with each other here: the last one in each direction stays. From 1.2,
// 1.5 and 0.8 come 1.5 as raised and 0.8 as lowered; a factor of 1 counts as neither.
BoardFactors boardFactors(const Battle& battle, const Actor& ally) {
    constexpr int kAttack = 1;
    BoardFactors factors;
    for (const MapGameEffect& effect : battle.quest.mapGameEffect.effects) {
        const EffectNumbers& numbers = EffectNumbers::of(effect.args);
        if (effect.statusId == kAttack && numbers.coefficient && *numbers.coefficient != 1 &&
            isSupported(battle.field, numbers, ally)) {
            (*numbers.coefficient > 1 ? factors.raised : factors.lowered) = *numbers.coefficient;
        }
    }
    return factors;
}

int64_t withShip(const Battle& battle, const Actor& actor, Strength strength, int64_t value) {
    const ShipReinforcement& ship = battle.quest.shipReinforcement;
    if (!isAlly(actor) || battle.field.status.isInForce(StateKind::ShipBind)) {
        return value;
    }
    // The ship adds fixed amounts, so it matters whether the caller multiplies before or after
    // this.
    return value + (strength == Strength::Attack    ? ship.attackBuff
                    : strength == Strength::Healing ? ship.healingBuff
                                                    : ship.staminaBuff);
}

// Each call adds to the gauges again, so it isn't one to repeat for the same start.
void chargeByQuest(Battle& battle) {
    const auto& boosts = battle.quest.characterBoost.effects;
    battle.field.allies.each([&](Actor& ally) {
        if (ally.isBlownAway()) {
            return;
        }
        constexpr auto kValue = &EffectNumbers::value;
        if (isBoosted(battle, ally)) {
            each(battle, boosts, kSkillTurns, kValue, ally, [&](int64_t turns) {
                if (ally.hasSkill) {
                    chargeSkill(ally.skill, static_cast<int>(turns));
                }
            });
            each(battle, boosts, kSuperChange, kValue, ally, [&](int64_t turns) {
                if (!ally.hasSuperChangeSkill) {
                    return;
                }
                PassiveSkillState& change = ally.superChangeSkill;
                const int most = change.superChangeGaugeMax;
                change.superChangeGauge += static_cast<int>(turns);
                // A maximum of 0 or less sets no limit. With a maximum of 10, a gauge at 8 that
                // gains 5 stops at 10.
                if (most > 0) {
                    change.superChangeGauge = std::min(change.superChangeGauge, most);
                }
            });
            each(battle, boosts, kVersus, kValue, ally,
                 [&](int64_t turns) { ally.versusSkill.add(static_cast<float>(turns)); });
        }
        constexpr int kChargesSkill = 4;
        // The board game charges outside the boost's condition, so an ally without a boost gets
        // this too. It fills the skill only, not the other gauges.
        for (const MapGameEffect& effect : battle.quest.mapGameEffect.effects) {
            const EffectNumbers& numbers = EffectNumbers::of(effect.args);
            if (ally.hasSkill && effect.statusId == kChargesSkill && numbers.value &&
                isSupported(battle.field, numbers, ally)) {
                chargeSkill(ally.skill, static_cast<int>(*numbers.value));
            }
        }
    });
}

}  // namespace Quest
