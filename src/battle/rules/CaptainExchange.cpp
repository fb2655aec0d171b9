/*
 * Hands the captaincy from one ally to another and back. exchangeCaptain() notes the member's
 * original slot in exchangeState; returnCaptain() and resumeExchange() find him again by it. Both
 * directions run through handOver(), which ends what the old captain had as captain, moves roles,
 * skills, binds, states and places, and only then works out passives, health and bonuses anew.
 * exchangeCaptain() doesn't ask canExchangeCaptain(), so that is up to the caller.
 */
#include "battle/rules/CaptainExchange.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/StateKinds.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/Health.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/States.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/Hunger.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

constexpr int kNobody = -1;

// The original slots stay as they are; returnCaptain() relies on that to find out who belongs
// where.
void swapPlaces(Actor& one, Actor& other) {
    std::swap(one.slotIndex, other.slotIndex);
    CharacterPlace& place = one.transform;
    CharacterPlace& otherPlace = other.transform;
    std::swap(place.x, otherPlace.x);
    std::swap(place.y, otherPlace.y);
    std::swap(place.column, otherPlace.column);
    std::swap(place.row, otherPlace.row);
}

std::vector<int> placeOf(const Actor& actor) {
    return {actor.transform.column, actor.transform.row};
}

// What lies on somebody's place goes with him when the two change theirs.
void follow(AbnormalState& state, const Actor& one, const Actor& other) {
    // A flat list of column and row in turn, so an odd length can't be read as places and is left
    // alone.
    std::vector<int>& places = state.whom.positions;
    if ((!state.whom.targetSelf && !state.isRelatedToCharacter) || places.size() % 2 != 0) {
        return;
    }
    for (size_t i = 0; i < places.size(); i += 2) {
        // Each pair is looked up once, so one that has just moved isn't moved back. With one at
        // 0,0 and the other at 1,2 the list 0,0,2,1,1,2 becomes 1,2,2,1,0,0.
        const std::vector<int> place{places[i], places[i + 1]};
        const std::vector<int> moved = place == placeOf(one)     ? placeOf(other)
                                       : place == placeOf(other) ? placeOf(one)
                                                                 : place;
        std::ranges::copy(moved, places.begin() + static_cast<int64_t>(i));
    }
}

void moveStates(BattleField& field, const Actor& one, const Actor& other) {
    for (AbnormalState& state : field.status.states) {
        if (state.isInForce() && infoOf(state.abnormalState).side == StateSide::Party) {
            follow(state, one, other);
        }
    }
    // States that allies keep by them aren't in the field's list, so they are moved separately.
    field.allies.each([&](Actor& ally) {
        if (ally.skill.keptAbnormalState.isInForce()) {
            follow(ally.skill.keptAbnormalState, one, other);
        }
    });
}

// What only a captain can do ends with his office.
void endCaptaincy(Battle& battle, Actor& captain, Outcome& outcome) {
    endCaptainActions(battle, captain, outcome);
    resetHunger(battle, captain, outcome);
    loseGearPower(captain);
    captain.leaderSkill.abnormalStateActivationWaiting = false;
    captain.leaderSkill.abnormalStateTriggerIndexes.clear();
    loseStockedHealing(battle.field.status, captain.status.stockDamageHealing);
}

// A captain leads with one skill, and has others as a member.
void changeSkills(Actor& from, Actor& to) {
    // All three are switched off first, so that an empty skill never stays enabled in the new
    // role.
    from.leaderSkillEnabled = to.memberSkillEnabled = to.secondMemberSkillEnabled = false;
    to.leaderSkillEnabled = !to.leaderSkill.isEmpty();
    from.secondMemberSkillEnabled = !from.memberSkills[1].isEmpty();
    // A second member skill switches on both flags, even when the first is empty.
    from.memberSkillEnabled = from.secondMemberSkillEnabled || !from.memberSkills[0].isEmpty();
}

// What binds the skills of a role stays with it.
void moveBinds(CharacterAbnormalState& from, CharacterAbnormalState& to) {
    // The exchange leaves 0 behind, so no bind counts twice. If the captain's leader skill is
    // bound for 3 turns and the member's skill for 2, the new captain has 3 and the old one 2
    // afterwards.
    to.leaderSkillBindTurns = std::exchange(from.leaderSkillBindTurns, 0);
    to.leaderSkillBindResisted = std::exchange(from.leaderSkillBindResisted, false);
    // A new captain who is himself blown away doesn't take the bind over.
    if (to.blownTurns > 0) {
        to.leaderSkillBindTurns = 0;
        to.leaderSkillBindResisted = false;
    }
    from.memberSkillBindTurns = std::exchange(to.memberSkillBindTurns, 0);
}

void handOver(Battle& battle, Actor& from, Actor& to, Outcome& outcome) {
    endCaptaincy(battle, from, outcome);
    from.parameter.isLeader = false;
    to.parameter.isLeader = true;
    changeSkills(from, to);
    moveBinds(from.abnormalState, to.abnormalState);
    moveStates(battle.field, from, to);
    swapPlaces(from, to);
    for (Actor* const actor : {&from, &to}) {
        outcome.entries.push_back(
            Order{actor, orders::Change{.kind = orders::ChangeKind::Exchange,
                                        .partner = actor == &from ? &to : &from}});
    }
    // These come last, when roles, skills, binds and places are all settled.
    setUpPassives(battle);
    fillUp(battle, to);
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
    return canExchangeCaptain(battle) && member.isOnField() && !member.hasCaptainMark() &&
           !member.avoidsStates();
}

void exchangeCaptain(Battle& battle, Actor& member, Outcome& outcome) {
    Actor* const captain = battle.field.captain();
    if (captain && captain != &member) {
        // The original slot is noted, not the present one, which handOver() is about to swap.
        battle.field.status.exchangeState = member.originalSlotIndex;
        handOver(battle, *captain, member, outcome);
    }
}

void returnCaptain(Battle& battle, Outcome& outcome) {
    // The marks go for all allies, even when nobody is found below to hand back to.
    battle.field.allies.each([](Actor& ally) { ally.leaderShift.leaderShifted = false; });
    // The slot is read and reset in one step, so the exchange counts as over even if the next
    // check stops here.
    Actor* const member =
        battle.field.allies.at(std::exchange(battle.field.status.exchangeState, kNobody));
    if (!member || !member->parameter.isLeader) {
        return;
    }
    // Whoever stands where the member stood has given his place to him.
    Actor* const first = battle.field.allies.find([member](const Actor& ally) {
        // If a captain from slot 0 gave way to a member from slot 4, he now stands in slot 4, and
        // that is the member's original one.
        return &ally != member && ally.slotIndex == member->originalSlotIndex;
    });
    if (first) {
        // What the party has eaten meanwhile wasn't for his gears.
        loseGearPower(*first);
        handOver(battle, *member, *first, outcome);
    }
}

void resumeExchange(Battle& battle) {
    BattleField& field = battle.field;
    // The exchange goes on, so the slot is only read here and not reset.
    Actor* const member = field.allies.at(field.status.exchangeState);
    if (!member || !member->parameter.isLeader) {
        return;
    }
    const std::vector<CharacterRecord>& members = battle.quest.allyDeck.members;
    // Slots can't tell yet who gave way, but the deck can: it is the ally whose recorded column
    // and row are where the member stands now. An original slot outside the deck, a negative one
    // included, matches nobody.
    Actor* const first = field.allies.find([&](const Actor& ally) {
        const auto place = static_cast<size_t>(ally.originalSlotIndex);
        return &ally != member && place < members.size() &&
               members[place].column == member->transform.column &&
               members[place].row == member->transform.row;
    });
    if (first) {
        // Column and row already show the exchange, so only the slots and the enabled skills have
        // to follow.
        std::swap(first->slotIndex, member->slotIndex);
        changeSkills(*first, *member);
    }
}

}  // namespace Quest
