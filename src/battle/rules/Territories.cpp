/*
 * Keeps the ground that a side has claimed and applies what it gives: more attack for its owners
 * and less damage from the other side. claimTerritory fills the list and removes the ground of the
 * other side, so a single side holds it at a time. The strength isn't stored but looked up at each
 * hit by how many characters fit at that moment. Turns are counted down by countDownTerritories,
 * which removes what has run out.
 */
#include "battle/rules/Territories.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// Each kind but Enemy belongs to the party.
Team ownerOf(const Territory& territory) {
    return territory.type == Territory::Kind::Enemy ? Team::Enemies : Team::Allies;
}

// How many of its characters fit; whoever has the type twice counts twice.
size_t countFitting(const BattleField& field, const Territory& territory) {
    if (territory.type == Territory::Kind::Enemy) {
        return field.enemies.count(&Actor::isLeft);
    }
    size_t count = 0;
    // Empty places and allies who are blown away don't count, so the strength can fall while the
    // ground lasts.
    for (int place = 0; place < Party::PLACES; ++place) {
        const Actor* ally = field.allies.at(place);
        if (!ally || ally->isBlownAway()) {
            continue;
        }
        switch (territory.type) {
        case Territory::Kind::AllAllies: ++count; break;
        case Territory::Kind::Attribute:
            count += ally->attributeInForce() == territory.attribute;
            break;
        case Territory::Kind::CharacterType:
            count += typeInForce(field, *ally) == territory.characterType;
            count += subTypeInForce(field, *ally) == territory.characterType;
            break;
        default: break;
        }
    }
    // Types can count twice per ally, so the sum could exceed the number of places; the limit
    // keeps it within a list that goes from nobody to a full party.
    return std::min<size_t>(count, Party::PLACES);
}

constexpr int kLongest = 99;

// Looking at the first is enough, because claimTerritory never leaves ground of both sides in the
// list.
bool holdsEnemyGround(const BattleField& field) {
    return !field.territories.empty() && ownerOf(field.territories.front()) == Team::Enemies;
}

// The place is the number of fitting characters, so the first entry is for none. With [1, 1.1,
// 1.25], two give 1.25, while three are past the end and give the neutral value of the caller.
double elementOr(const std::vector<double>& list, size_t place, double otherwise) {
    return place < list.size() ? list[place] : otherwise;
}

}  // namespace

// Several territories multiply one after the other: factors of 1.2 and 1.5 make 1800 of 1000.
int64_t withTerritories(const BattleField& field, const Actor& actor, int64_t attack) {
    for (const Territory& territory : field.territories) {
        if (ownerOf(territory) == actor.team) {
            attack = scaled(attack, elementOr(territory.attackUpCoefficients,
                                              countFitting(field, territory), 1));
        }
    }
    return attack;
}

int64_t afterTerritories(const BattleField& field, const Actor& target, const Actor& attacker,
                         int64_t damage) {
    for (const Territory& territory : field.territories) {
        // Ground protects its owners, and only from the other team; damage from their own side
        // stays whole. A reduction of 0.25 leaves 750 of 1000.
        if (ownerOf(territory) == target.team && attacker.team != target.team) {
            damage = scaled(damage, 1 - elementOr(territory.damageReductionCoefficients,
                                                  countFitting(field, territory), 0));
        }
    }
    return damage;
}

std::vector<Territory> claimTerritory(BattleField& field, const Actor& owner,
                                      const SkillEffect& effect) {
    const Arguments& arguments = effect.args;
    std::vector<Territory>& ground = field.territories;
    const bool isEnemys = owner.team == Team::Enemies;
    Territory claim;
    claim.ownerIndex = owner.originalSlotIndex;
    claim.attackUpCoefficients = arguments.numbers("attackUpCoefficients");
    claim.damageReductionCoefficients = arguments.numbers("damageReductionCoefficients");

    // One claim is made per listed type or attribute, each with its own count and turns. Types go
    // before attributes if both are given, and for enemies neither list is read.
    std::vector<Territory> claims;
    if (!isEnemys && arguments.has("target_character_types")) {
        claim.type = Territory::Kind::CharacterType;
        for (const int index : arguments.integers("target_character_types")) {
            claim.characterType = typeOfIndex(index);
            if (claim.characterType != CharacterType::None) {
                claims.push_back(claim);
            }
        }
    } else if (!isEnemys && arguments.has("target_trademarks")) {
        claim.type = Territory::Kind::Attribute;
        for (const int attribute : arguments.integers("target_trademarks")) {
            claim.attribute = static_cast<Attribute>(attribute);
            if (attribute >= 1 && attribute <= 5) {
                claims.push_back(claim);
            }
        }
    } else {
        claim.type = isEnemys ? Territory::Kind::Enemy : Territory::Kind::AllAllies;
        claims.push_back(claim);
    }
    // If no entry of the list was valid, the ground stays as it is; this has to come before the
    // other side's is removed.
    if (claims.empty()) {
        return claims;
    }

    std::erase_if(ground, [isEnemys](const Territory& each) {
        return (each.type == Territory::Kind::Enemy) != isEnemys;
    });
    const int64_t turns = arguments.integer("turn");
    for (Territory& one : claims) {
        one.turn = static_cast<int>(std::clamp<int64_t>(turns, 0, kLongest));
        // Kind, attribute and type together tell territories apart. What a kind doesn't use was
        // left at its default in each claim and so compares equal.
        const auto old = std::ranges::find_if(ground, [&one](const Territory& each) {
            return each.type == one.type && each.attribute == one.attribute &&
                   each.characterType == one.characterType;
        });
        if (old != ground.end()) {
            // The longer one stays: with 3 turns left, a claim of 3 changes nothing and one of 4
            // replaces it, coefficients and owner included.
            if (old->turn >= turns) {
                continue;
            }
            ground.erase(old);
        }
        ground.push_back(one);
    }
    // Holds all valid claims, also those that gave way to an older territory.
    return claims;
}

void countDownTerritories(BattleField& field, bool hasPartyAttacked) {
    // Enemy ground loses no turn on the call after the party's attack, only on the other one. The
    // party's ground loses one on both.
    if (hasPartyAttacked && holdsEnemyGround(field)) {
        return;
    }
    for (Territory& territory : field.territories) {
        --territory.turn;
    }
    std::erase_if(field.territories,
                  [](const Territory& territory) { return territory.turn <= 0; });
}

// Takes the party's ground away at once, whatever turns are left; that of the enemies stays.
void loseTerritories(BattleField& field) {
    if (!holdsEnemyGround(field)) {
        field.territories.clear();
    }
}

}  // namespace Quest
