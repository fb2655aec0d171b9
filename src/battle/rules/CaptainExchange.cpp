#include "battle/rules/CaptainExchange.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Outcome.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

constexpr int NOBODY = -1;

void swapPlaces(Actor& one, Actor& other) {
    std::swap(one.slotIndex, other.slotIndex);
    CharacterPlace& place = one.transform;
    CharacterPlace& otherPlace = other.transform;
    std::swap(place.x, otherPlace.x);
    std::swap(place.y, otherPlace.y);
    std::swap(place.column, otherPlace.column);
    std::swap(place.row, otherPlace.row);
}

// What only a captain can do ends with his office.
void endCaptaincy(Actor& captain) {
    captain.uniqueParameter.gearLevel = captain.uniqueParameter.gearCount = 0;
    captain.uniqueParameter.renkoCount = 0;
    captain.status.stockDamageHealing = 0;
}

void handOver(Battle& battle, Actor& from, Actor& to, Outcome& outcome) {
    from.parameter.isLeader = false;
    to.parameter.isLeader = true;
    swapPlaces(from, to);
    endCaptaincy(from);
    for (Actor* const actor : {&from, &to}) {
        outcome.entries.push_back(
            Order{actor, orders::Change{.kind = orders::ChangeKind::Exchange,
                                        .partner = actor == &from ? &to : &from}});
    }
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
    replanCooperation(battle);
}

}  // namespace

bool canExchangeCaptain(const Battle& battle) {
    const Actor* const captain = battle.field.captain();
    return captain && !captain->isBlownAway() && !captain->avoidsStates() &&
           !battle.field.isCombined() && !battle.field.status.fortressActive;
}

bool canExchangeCaptain(const Battle& battle, const Actor& member) {
    return canExchangeCaptain(battle) && member.isStanding() && !member.isBlownAway() &&
           !member.hasCaptainMark() && !member.avoidsStates();
}

void exchangeCaptain(Battle& battle, Actor& member, Outcome& outcome) {
    Actor* const captain = battle.field.captain();
    if (captain && captain != &member) {
        battle.field.status.exchangeState = member.originalSlotIndex;
        handOver(battle, *captain, member, outcome);
    }
}

void returnCaptain(Battle& battle, Outcome& outcome) {
    Actor* const member =
        battle.field.allies.at(std::exchange(battle.field.status.exchangeState, NOBODY));
    if (!member || !member->parameter.isLeader) {
        return;
    }
    // Whoever stands where the member stood has given his place to him.
    Actor* const first = battle.field.allies.find([member](const Actor& ally) {
        return &ally != member && ally.slotIndex == member->originalSlotIndex;
    });
    if (first) {
        handOver(battle, *member, *first, outcome);
    }
}

}  // namespace Quest
