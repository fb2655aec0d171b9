/*
 * Works out the harm and healing that come between turns: hunger, captains who hurt their own
 * party, bombs, the map and what slots have collected. The questions only read the battle, while
 * the acts change it and write what is to be seen into the outcome. Map effects share a list of
 * turn counters that runs parallel to the quest's effects; counting and restarting change it, and
 * isDue reads it together with the wave. Harm to allies ends in one health for the party, whereas
 * enemies are struck and healed one by one.
 */
#include "battle/rules/TurnEndHarm.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/CaptainValues.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/SlotUses.h"
#include "framework/json/UtilityForJson.h"

namespace Quest {
namespace {

// The order matters: the code compares ranges, with Damage to DamageByHealth as harm and Healing
// and above as healing. A new kind put in between would change sides.
enum MapHarm { Damage = 1, RandomDamage, DamageByHealth, Healing, RandomHealing };

// From 1 on. One that has just been won still counts, though the next one's number holds already.
int waveNumber(const Battle& battle) {
    // While wave index 0 is fought this gives 1. Once it is won the index is 1 already, and
    // without the added 1 the result is still 1.
    return battle.progress.wave + (battle.memory.isWaveOver ? 0 : 1);
}

bool isDue(const Battle& battle, size_t index) {
    const Arguments& args = battle.quest.mapEffect.turn.effects[index].args;
    // An effect that names no waves is due in all of them, as far as its interval allows.
    if (args.has("waves") && !contains(args.integers("waves"), waveNumber(battle))) {
        return false;
    }
    const auto interval = static_cast<int>(args.number("interval"));
    const std::vector<int>& turns = battle.progress.mapEffectTurns;
    // With an interval of 3 it is due at counts 0, 3 and 6, so a counter that was just set back is
    // due at once. An interval below 2 needs no counter; a longer one without a counter is never
    // due.
    return interval < 2 || (index < turns.size() && turns[index] % interval == 0);
}

// Without a side it means both.
bool means(const SkillEffect& effect, Team team) {
    return effect.args.text("location") != (team == Team::Allies ? "enemy" : "ally");
}

// For DamageByHealth the result goes unused, as the strikes take their coefficient instead.
int64_t amountOf(Battle& battle, const SkillEffect& effect) {
    if (effect.type != RandomDamage && effect.type != RandomHealing) {
        return effect.args.integer("value");
    }
    const auto range = UtilityForJson::json2vector<int64_t>(effect.args.text("range"));
    // The width is clamped because below takes an int: a reversed range gives a width of 0. A list
    // that isn't exactly two numbers yields no amount.
    return range.size() == 2 ? range[0] + battle.random.below(static_cast<int>(std::clamp<int64_t>(
                                              range[1] - range[0], 0, INT32_MAX)))
                             : 0;
}

// Only the first listed attribute counts.
Attribute attributeOf(const SkillEffect& effect) {
    const std::vector<int> attributes = effect.args.integers("trademarks");
    return attributes.empty() ? Attribute::None : static_cast<Attribute>(attributes.front());
}

void recoil(Actor& struck, Outcome& outcome) {
    outcome.entries.push_back(Order{&struck, orders::KnockBack{nullptr, DamageKind::Map}});
}

// Separate allies are each hurt on their own inside the loop. Otherwise the loop gathers one
// figure in whole, which is dealt after it; a share of health takes this way for any party.
void strikeParty(Battle& battle, const SkillEffect& effect, int64_t amount, Outcome& outcome) {
    const int mapType = battle.quest.mapEffect.mapType;
    const bool isShare = effect.type == DamageByHealth;
    // Of a combined party, and of one in a fortress, a single figure is seen.
    const bool isOne = battle.field.isCombined() || battle.field.status.fortressActive;
    PartyHarm whole{.kind = DamageKind::Map,
                    .easedBy = TEAM_SKILL_RESIST_MAP_DAMAGE,
                    .share = isShare ? effect.args.number("coefficient") : 0,
                    .isRaised = false,
                    .attribute = attributeOf(effect)};
    // The share is taken from the health before anyone is hurt, so each ally starts from the same
    // figure.
    const int64_t each = isShare ? scaled(battle.field.status.teamHp, whole.share) : amount;
    Actor* last = nullptr;
    battle.field.allies.each([&](Actor& ally) {
        if (!ally.isOnField()) {
            return;
        }
        // Who has fainted raises only the first one's part.
        const int64_t felt = resisted(ally, mapType, amplifiedForParty(battle, each, outcome));
        // If two allies feel 100 and then 80, a combined party loses 80 and a fortress 180.
        if (isOne && !isShare) {
            // A fortress takes what all feel, combined ones what the last of them does.
            whole.damage = battle.field.isCombined() ? felt : whole.damage + felt;
            last = &ally;
            return;
        }
        if (felt <= 0) {
            return;
        }
        // For a share, a party seen as one recoils only with the first who feels it, as
        // whole.damage is still 0 then. Separate allies all recoil, though the health is taken
        // once.
        if (!isOne || whole.damage == 0) {
            recoil(ally, outcome);
        }
        if (!isShare) {
            PartyHarm own = whole;
            own.damage = felt;
            own.target = &ally;
            hurtParty(battle, own, outcome);
        } else if (whole.damage == 0) {
            // A share of the party's health is taken once.
            whole.damage = felt;
        }
    });
    if (whole.damage > 0) {
        if (last) {
            recoil(*last, outcome);
        }
        hurtParty(battle, whole, outcome);
    }
}

void strikeEnemies(Battle& battle, const SkillEffect& effect, int64_t amount, Outcome& outcome) {
    const int mapType = battle.quest.mapEffect.mapType;
    battle.field.enemies.each([&](Actor& enemy) {
        if (!enemy.isOnField()) {
            return;
        }
        Blow blow;
        blow.target = &enemy;
        blow.kind = DamageKind::Map;
        blow.attribute = attributeOf(effect);
        // A share goes by the health that this enemy has now and isn't amplified; a plain amount
        // is. Resistance and then the limit apply to both, and what ends at 0 leaves no recoil.
        const int64_t damage =
            effect.type == DamageByHealth
                ? scaled(enemy.parameter.health, effect.args.number("coefficient"))
                : amplified(battle, enemy, amount, DamageKind::Map);
        blow.amount = afterLimit(battle, enemy, resisted(enemy, mapType, damage));
        if (blow.amount > 0) {
            recoil(enemy, outcome);
            hurt(battle, blow, outcome);
        }
    });
}

// Allies share one health, so their parts are added up: three who feel 50 each heal the party once
// by 150. Enemies are healed singly.
void healSide(Battle& battle, Team team, int64_t amount, Outcome& outcome) {
    const int mapType = battle.quest.mapEffect.mapType;
    int64_t ofParty = 0;
    battle.field.party(team).each([&](Actor& actor) {
        const int64_t felt = actor.isOnField() ? resisted(actor, mapType, amount) : 0;
        if (felt <= 0) {
            return;
        }
        outcome.entries.push_back(Cue{CueKind::HealedByMap, &actor});
        if (team == Team::Allies) {
            ofParty += felt;
        } else {
            heal(battle, actor, felt, outcome);
        }
    });
    if (ofParty > 0) {
        healParty(battle, ofParty, outcome);
    }
}

}  // namespace

bool paysForHunger(const Battle& battle) {
    return battle.field.status.isInForce(StateKind::Hunger);
}

void payForHunger(Battle& battle, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    const AbnormalState& hunger = party.state(StateKind::Hunger);
    // A negative coefficient counts as none, and then the state's fixed value is the price.
    const double share = std::max(0.0, hunger.percentCoefficient);
    const int64_t price = share > 0 ? scaled(party.teamHp, share) : hunger.value;
    // However small the price, at least 1 is taken.
    hurtParty(battle,
              {.damage = std::max<int64_t>(1, price), .share = share, .isRaised = share == 0},
              outcome);
}

// With a single point of health left the captains' price isn't asked.
bool hurtsItself(const Battle& battle) {
    return battle.field.status.teamHp > 1 && anyActs(battle, CaptainTrigger::HurtSelf);
}

void hurtItself(Battle& battle, Outcome& outcome) {
    const int64_t health = battle.field.status.teamHp;
    double share = 0;
    // Of one skill the last effect counts.
    const PassiveSkill* last = nullptr;
    double ofLast = 0;
    eachActing(battle, CaptainEffect::HurtSelf,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   const double own = effect.coefficient.value_or(0);
                   // Effects of 0.1 and 0.2 in one skill give 0.2, since the earlier 0.1 is taken
                   // off again; another skill with 0.05 makes it 0.25. This relies on the effects
                   // of one skill coming one after the other.
                   share += own - (last == &skill ? ofLast : 0);
                   last = &skill;
                   ofLast = own;
                   noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
               });
    // It is the party's own price: nothing raises it, and nobody takes revenge for it.
    if (Actor* const payer = battle.field.allies.find(&Actor::isOnField)) {
        hurt(battle,
             {.attacker = payer,
              .target = payer,
              .amount = std::max<int64_t>(1, scaled(health, share)),
              .kind = DamageKind::OverTime,
              .place = NumberPlace::Middle,
              .isSkill = true,
              .hasAttribute = false},
             outcome);
    }
}

void explodeBombs(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    int64_t damage = 0;
    // The exchange empties the list before any harm is done, so no bomb goes off twice. With a
    // full health of 5000 a BOMB adds 500 and a MEGA_BOMB 1500; other sizes add nothing.
    for (const auto& [actor, size] : std::exchange(party.foldBombItems, {})) {
        damage += size == BOMB        ? party.totalMaxHp / 10
                  : size == MEGA_BOMB ? party.totalMaxHp * 3 / 10
                                      : 0;
    }
    // That wakes captains who have fainted, so they can ease it.
    damage = amplifiedForParty(battle, damage, outcome);
    damage = withCaptains(battle, ValueStep::BombDamage, damage, {});
    if (damage > 0) {
        hurtParty(battle, {.damage = damage, .isRaised = false}, outcome);
    }
}

void countMapEffects(Battle& battle) {
    // The resize gives effects without a counter a 0 and keeps the counts of the rest, so that
    // index i means the same effect in both lists.
    battle.progress.mapEffectTurns.resize(battle.quest.mapEffect.turn.effects.size());
    for (int& turns : battle.progress.mapEffectTurns) {
        ++turns;
    }
}

// This must run once progress.wave holds the new wave. For waves 3 and 4 the count restarts on
// entering 3, but goes on into 4 because 3 was listed too. The first wave has none before it and
// is passed over.
void restartMapEffects(Battle& battle) {
    const std::vector<SkillEffect>& effects = battle.quest.mapEffect.turn.effects;
    const int wave = battle.progress.wave + 1;
    const size_t count = std::min(effects.size(), battle.progress.mapEffectTurns.size());
    for (size_t i = 0; i < count && wave > 1; ++i) {
        const std::vector<int> waves = effects[i].args.integers("waves");
        if (contains(waves, wave) && !contains(waves, wave - 1)) {
            battle.progress.mapEffectTurns[i] = 0;
        }
    }
}

bool isMapEffectDue(const Battle& battle) {
    const MapEffect& map = battle.quest.mapEffect;
    // A map without a type can still be due if it has flags, although applyMapEffect then changes
    // nothing.
    if (map.mapType == 0 && map.turn.effectFlags == 0) {
        return false;
    }
    for (size_t i = 0; i < battle.quest.mapEffect.turn.effects.size(); ++i) {
        if (isDue(battle, i)) {
            return true;
        }
    }
    return false;
}

bool isStruckByMap(const Battle& battle, Team team) {
    const std::vector<SkillEffect>& effects = battle.quest.mapEffect.turn.effects;
    for (size_t i = 0; battle.quest.mapEffect.mapType != 0 && i < effects.size(); ++i) {
        // This asks for kind, side and turn only, so it can be true where resistance leaves no
        // damage.
        if (effects[i].type >= Damage && effects[i].type <= DamageByHealth &&
            means(effects[i], team) && isDue(battle, i)) {
            return true;
        }
    }
    return false;
}

bool healsByMap(const Battle& battle) {
    const MapEffect& map = battle.quest.mapEffect;
    return map.mapType != 0 && std::ranges::any_of(map.turn.effects, [](const SkillEffect& effect) {
               return effect.type >= Healing && means(effect, Team::Allies);
           });
}

void applyMapEffect(Battle& battle, Outcome& outcome) {
    // Such a map is only seen.
    if (battle.quest.mapEffect.mapType == 0) {
        return;
    }
    const std::vector<SkillEffect>& effects = battle.quest.mapEffect.turn.effects;
    for (size_t i = 0; i < effects.size(); ++i) {
        const SkillEffect& effect = effects[i];
        if (!isDue(battle, i) || effect.type < Damage || effect.type > RandomHealing) {
            continue;
        }
        // Drawn once for each effect, before the sides part: a random amount is the same for both.
        const int64_t amount = amountOf(battle, effect);
        for (const Team team : {Team::Allies, Team::Enemies}) {
            if (!means(effect, team)) {
                continue;
            }
            if (effect.type >= Healing) {
                healSide(battle, team, amount, outcome);
            } else if (team == Team::Allies) {
                strikeParty(battle, effect, amount, outcome);
            } else {
                strikeEnemies(battle, effect, amount, outcome);
            }
        }
    }
}

bool hasCollected(const Battle& battle) {
    return battle.field.status.sorbelCount > 0 && battle.field.status.teamHp > 0;
}

void healCollected(Battle& battle, Outcome& outcome) {
    if (!hasCollected(battle)) {
        return;
    }
    TeamStatus& party = battle.field.status;
    // Amount and count are cleared before the healing, so a second call finds nothing. Even an
    // amount of 0 uses up the count and sets hasEaten.
    const int64_t amount = std::exchange(party.sorbelAmount, 0);
    battle.memory.hasEaten = true;
    party.sorbelCount = 0;
    if (amount > 0) {
        healPartyBySlots(battle, amount, outcome);
    }
}

}  // namespace Quest
