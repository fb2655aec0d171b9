/*
 * Works out what a hit does and books losses and gains of health. damageOf() only calculates;
 * hurt(), heal() and healParty() change health. Allies share the party's health while each enemy
 * has his own, and both are kept between 0 and their maximum. The outcome is told the full amount,
 * even where less was lost or gained.
 */
#include "battle/rules/Damage.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

Attribute attributeOf(const Actor& actor) {
    // A changed attribute counts only from Power to Intellect in the order of the enum; any other
    // value means the character's own.
    const Attribute changed = actor.parameter.changedAttribute;
    return changed >= Attribute::Power && changed <= Attribute::Intellect
               ? changed
               : actor.parameter.attribute;
}

bool beats(Attribute a, Attribute b) {
    return (a == Attribute::Power && b == Attribute::Technical) ||
           (a == Attribute::Technical && b == Attribute::Speed) ||
           (a == Attribute::Speed && b == Attribute::Power) ||
           (a == Attribute::Heart && b == Attribute::Intellect) ||
           (a == Attribute::Intellect && b == Attribute::Heart);
}

double attributeFactor(Attribute attacker, Attribute target) {
    // Heart and intellect beat each other, and the first test gives both of them 2.
    return beats(attacker, target) ? 2.0 : beats(target, attacker) ? 0.5 : 1.0;
}

// What a well timed tap adds to each hit, as a share of the whole attack.
double timingBonus(Timing timing) {
    switch (timing) {
    case Timing::Good: return 0.9 * 0.33;
    case Timing::Great: return 0.9 * 0.66;
    case Timing::Perfect:
    case Timing::HungryPerfect:
    case Timing::ToyPerfect: return 0.9;
    default: return 0;
    }
}

}  // namespace

int64_t damageOf(Battle& battle, const Hit& hit, Outcome& outcome) {
    const double value = static_cast<double>(hit.attacker.parameter.attack);
    // Adding count - 1 before dividing rounds each hit's share up: an attack of 1000 in 3 hits
    // gives 334. The tap's bonus isn't divided, so a perfect one adds 900 and makes it 1234. A
    // count of 0 is divided by 1.
    double damage = std::trunc((hit.count - 1 + value) / std::max(1, hit.count)) +
                    std::ceil(value * timingBonus(hit.attacker.lastTapTiming));
    if (hit.attacker.team == Team::Allies) {
        damage *= hit.tap.chainValue;
        damage *= attributeFactor(attributeOf(hit.attacker), attributeOf(hit.target));
    }
    // Fractions are dropped, but a hit always does at least 1.
    return std::max<int64_t>(1, static_cast<int64_t>(damage));
}

void hurt(Battle& battle, const Blow& blow) {
    if (blow.target->team == Team::Allies) {
        TeamStatus& party = battle.field.status;
        // Must be noted before the loss, or the old health is gone.
        party.teamHpBefore = party.teamHp;
        party.teamHp = std::max<int64_t>(0, party.teamHp - blow.amount);
    } else {
        blow.target->setHealth(std::max<int64_t>(0, blow.target->parameter.health - blow.amount));
    }
}

void hurt(Battle& battle, const Blow& blow, Outcome& outcome) {
    hurt(battle, blow);
    outcome.entries.push_back(blow);
}

void heal(Battle& battle, Actor& enemy, int64_t amount, Outcome& outcome) {
    auto& parameter = enemy.parameter;
    // With 90 of 100 left, a cure of 30 stops at 100, and the outcome still says 30.
    enemy.setHealth(std::min(parameter.maxHealth, parameter.health + amount));
    outcome.entries.push_back(Cure{&enemy, amount});
}

void healParty(Battle& battle, int64_t amount, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    party.teamHpBefore = party.teamHp;
    party.teamHp = std::min(party.totalMaxHp, party.teamHp + amount);
    // No actor here means the whole party.
    outcome.entries.push_back(Cure{nullptr, amount});
}

}  // namespace Quest
