#include "battle/rules/QuestEffects.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/data/Criteria.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// The types of map effects and boosts. A quantity has two: the second matches a character only when
// all its types are listed.
struct Types {
    int containing;
    int matching = -1;
};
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

template <class Value>
bool holds(const std::vector<int>& list, Value value) {
    return std::ranges::find(list, static_cast<int>(value)) != list.end();
}

// Whether a record of a character's place passes: its own, or that of another one it can change to.
template <class Test>
bool isAnyForm(const Battle& battle, const Actor& actor, const Test& test) {
    const auto& children = battle.quest.allyDeck.childCharacters;
    return actor.isMultipleCharacter() &&
           std::ranges::any_of(children, [&](const CharacterRecord& child) {
               return child.parentIndex == actor.originalSlotIndex && test(child);
           });
}

bool isNamed(const Battle& battle, const Actor& actor, const std::vector<int>& ids) {
    return !ids.empty() && (holds(ids, actor.parameter.characterId) ||
                            isAnyForm(battle, actor, [&ids](const CharacterRecord& form) {
                                return holds(ids, form.characterId);
                            }));
}

bool isOfTypes(const BattleField& field, const Actor& actor, const std::vector<int>& types,
               bool needsAll) {
    const bool isMain = holds(types, typeInForce(field, actor));
    const CharacterType sub = subTypeInForce(field, actor);
    return needsAll ? isMain && (sub == CharacterType::None || holds(types, sub))
                    : isMain || holds(types, sub);
}

bool reaches(const Battle& battle, const SkillEffect& effect, const Actor& actor) {
    const Criteria& whom = effect.args.criteria();
    const bool needsAll = effect.type >= kFirstMatching && effect.type <= kLastMatching;
    return holds(whom.trademarks, actor.attributeInForce()) ||
           isOfTypes(battle.field, actor, whom.characterTypes, needsAll) ||
           (effect.args.has("only_character_ids") &&
            isNamed(battle, actor, effect.args.integers("only_character_ids")));
}

// Calls with each effect of the types that reaches the character and has the key.
template <class Use>
void each(const Battle& battle, const std::vector<SkillEffect>& effects, Types types,
          const char* key, const Actor& actor, const Use& use) {
    for (const SkillEffect& effect : effects) {
        if ((effect.type == types.containing || effect.type == types.matching) &&
            effect.args.has(key) && reaches(battle, effect, actor)) {
            use(effect.args);
        }
    }
}

bool isAlly(const Actor& actor) {
    return actor.team == Team::Allies;
}

double resistance(const Actor& actor, int mapType) {
    return actor.parameter.mapEffectResistances.number(std::to_string(mapType).c_str(), 1);
}

// A boost may be for certain characters; for none it is for all.
bool isBoosted(const Battle& battle, const Actor& actor) {
    const CharacterBoost& boost = battle.quest.characterBoost;
    if (boost.mapTypes.empty() && boost.characterGroups.empty() && boost.characterIds.empty()) {
        return true;
    }
    const bool isChanged = actor.uniqueAbnormalState.changeCharacterTurns > 0 &&
                           actor.uniqueAbnormalState.toyTurns <= 0;
    return holds(boost.characterGroups, actor.parameter.characterGroupId) ||
           (isChanged && isAnyForm(battle, actor,
                                   [&boost](const CharacterRecord& form) {
                                       return holds(boost.characterGroups, form.characterGroupId);
                                   })) ||
           isNamed(battle, actor, boost.characterIds) ||
           std::ranges::any_of(boost.mapTypes, [&actor](int type) {
               return actor.parameter.mapEffectResistances.has(std::to_string(type).c_str());
           });
}

int64_t boosted(const Battle& battle, const Actor& actor, Types types, int64_t value) {
    if (isAlly(actor) && isBoosted(battle, actor)) {
        each(
            battle, battle.quest.characterBoost.effects, types, "coefficient", actor,
            [&value](const Arguments& args) { value = scaled(value, args.number("coefficient")); });
    }
    return value;
}

// Whom supporters and the board game strengthen: everybody, unless they name somebody.
bool isSupported(const BattleField& field, const Arguments& args, const Actor& actor) {
    const Criteria& whom = args.criteria();
    return (!args.has("trademarks") && !args.has("character_types")) ||
           holds(whom.trademarks, actor.attributeInForce()) ||
           isOfTypes(field, actor, whom.characterTypes, false);
}

int64_t supported(const BattleField& field, const Arguments& args, const Actor& actor,
                  int64_t value) {
    return args.has("coefficient") && isSupported(field, args, actor)
               ? scaled(value, args.number("coefficient"))
               : value;
}

int trailBuff(const Battle& battle, const Actor& actor) {
    const auto place = static_cast<size_t>(actor.attributeInForce());
    const std::vector<int>& buffs = battle.quest.trademarkBuffs;
    return place < buffs.size() ? buffs[place] : 0;
}

}  // namespace

int64_t resisted(const Actor& actor, int mapType, int64_t value) {
    return scaled(value, resistance(actor, mapType));
}

int64_t withMapAdded(const Battle& battle, const Actor& actor, Strength strength, int64_t value) {
    const MapEffect& map = battle.quest.mapEffect;
    if (!isAlly(actor)) {
        return value;
    }
    bool isReached = false;
    each(battle, map.loop.effects, typesOf(strength), "value", actor, [&](const Arguments& args) {
        value += resisted(actor, map.mapType, args.integer("value"));
        isReached = true;
    });
    return isReached ? std::max<int64_t>(1, value) : value;
}

int64_t withMapMultiplied(const Battle& battle, const Actor& actor, Strength strength,
                          int64_t value) {
    const MapEffect& map = battle.quest.mapEffect;
    if (isAlly(actor)) {
        const double share = resistance(actor, map.mapType);
        each(battle, map.loop.effects, typesOf(strength), "coefficient", actor,
             [&](const Arguments& args) {
                 const double factor = args.number("coefficient");
                 // Who resists it wholly isn't struck by it, either.
                 const double felt = share * factor;
                 value = scaled(value, felt == factor ? factor : felt == 0 ? 1 : felt);
             });
    }
    return value;
}

int64_t withBoostAdded(const Battle& battle, const Actor& actor, Strength strength, int64_t value) {
    if (isAlly(actor) && isBoosted(battle, actor)) {
        each(battle, battle.quest.characterBoost.effects, typesOf(strength), "value", actor,
             [&value](const Arguments& args) { value += args.integer("value"); });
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
    if (const double intruder = battle.quest.mapGameIntrusionEffect.coefficient; intruder > 0) {
        value = scaled(value, intruder);
    }
    const SupportBuff& player = battle.quest.vinclaSupportEffect;
    for (const SupportBuff* buff : {&player, &battle.quest.allianceSupportEffect}) {
        for (const SkillEffect& effect : buff->effects) {
            value =
                effect.type == type ? supported(battle.field, effect.args, actor, value) : value;
        }
    }
    const int percent = trailBuff(battle, actor);
    return percent == 0 ? value : scaled(value, percent / 100.0 + 1);
}

int64_t withShip(const Battle& battle, const Actor& actor, Strength strength, int64_t value) {
    const ShipReinforcement& ship = battle.quest.shipReinforcement;
    if (!isAlly(actor) || battle.field.status.isInForce(StateKind::ShipBind)) {
        return value;
    }
    return value + (strength == Strength::Attack    ? ship.attackBuff
                    : strength == Strength::Healing ? ship.healingBuff
                                                    : ship.staminaBuff);
}

void chargeByQuest(Battle& battle) {
    const auto& boosts = battle.quest.characterBoost.effects;
    battle.field.allies.each([&](Actor& ally) {
        if (ally.isBlownAway()) {
            return;
        }
        const auto turnsOf = [](const Arguments& args) {
            return static_cast<int>(args.integer("value"));
        };
        if (isBoosted(battle, ally)) {
            each(battle, boosts, kSkillTurns, "value", ally, [&](const Arguments& args) {
                if (ally.hasSkill) {
                    chargeSkill(ally.skill, turnsOf(args));
                }
            });
            each(battle, boosts, kSuperChange, "value", ally, [&](const Arguments& args) {
                PassiveSkillState& change = ally.superChangeSkill;
                const int most = change.superChangeGaugeMax;
                change.superChangeGauge += turnsOf(args);
                if (most > 0) {
                    change.superChangeGauge = std::min(change.superChangeGauge, most);
                }
            });
            each(battle, boosts, kVersus, "value", ally, [&](const Arguments& args) {
                ally.versusSkill.add(static_cast<float>(turnsOf(args)));
            });
        }
        constexpr int kChargesSkill = 4;
        for (const MapGameEffect& effect : battle.quest.mapGameEffect.effects) {
            if (ally.hasSkill && effect.statusId == kChargesSkill && effect.args.has("value") &&
                isSupported(battle.field, effect.args, ally)) {
                chargeSkill(ally.skill, turnsOf(effect.args));
            }
        }
    });
}

}  // namespace Quest
