/*
 * Holds the party together as one fighter for some turns by a captain's skill, then makes him
 * rest. Its course lies in three counters of the captain's uniqueAbnormalState: turns left, rest
 * set aside and rest running. combine sets the first two, countDownCombination takes turns off,
 * and breakUp turns the rest set aside into the running one. Meanwhile typeInCombination,
 * strikeTogether and struckBy pick the combination's part by the attacker's type. canCombine has
 * to be asked beforehand, since combine doesn't check it.
 */
#include "battle/special/Combination.h"

#include <algorithm>
#include <utility>

#include "battle/actors/FillActor.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Forms.h"
#include "battle/rules/States.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

bool canJoin(const Actor& ally) {
    return !ally.isBlownAway() && !ally.isHungry() && ally.uniqueAbnormalState.jumpTurns <= 0 &&
           ally.uniqueParameter.stealthTurns <= 0 && ally.uniqueAbnormalState.toyTurns <= 0;
}

int turnsIn(const PassiveEffect& effect, const char* key) {
    constexpr int64_t kMost = 99;
    // Clamped while still 64 bits wide, so the cast to int can't overflow: 250 becomes 99, and -5
    // becomes 0, which as combine_turn means no combination.
    return static_cast<int>(std::clamp<int64_t>(effect.source.args.integer(key), 0, kMost));
}

// What the combination says about an attacker, by the first of his types that it names.
const CombinedAttack* partOf(const Battle& battle, const PassiveEffect& effect,
                             const Actor& attacker) {
    const BattleField& field = battle.fieldOf(attacker);
    // The main type goes before the subtype: if the effect names both, the main type's part
    // counts.
    for (const CharacterType type :
         {typeInForce(field, attacker), subTypeInForce(field, attacker)}) {
        const auto part = std::ranges::find(effect.combined, static_cast<int>(type),
                                            &CombinedAttack::characterType);
        if (type != CharacterType::None && part != effect.combined.end()) {
            return &*part;
        }
    }
    return nullptr;
}

// The same for the combination that is in force now.
const CombinedAttack* partInForce(const Battle& battle, const Actor& ally) {
    const CombinedAttack* part = nullptr;
    eachActing(battle, CaptainEffect::Combine,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // Only a skill whose owner is combining now counts, and once a part is found
                   // the later ones are passed over.
                   if (!part && skill.owner && skill.owner->uniqueAbnormalState.combineTurns > 0 &&
                       reaches(battle, skill, effect, ally)) {
                       part = partOf(battle, effect, ally);
                   }
               });
    return part;
}

CharacterType typeOf(const CombinedAttack* part) {
    return part ? static_cast<CharacterType>(part->characterType) : CharacterType::None;
}

// The partner's skills are only told, so his captain's is read when it is needed.
CharacterType typeOfPartners(const Battle& battle, const Actor& ally) {
    const Actor* const captain = combinerOf(battle.partner);
    if (captain) {
        const PassiveSkillState& skill = captain->leaderSkill;
        for (const PassiveEffect& effect :
             readPassives(PassiveFamily::Captain, skill.effects, skill.conditions)) {
            if (const CombinedAttack* const part = partOf(battle, effect, ally)) {
                return typeOf(part);
            }
        }
    }
    return CharacterType::None;
}

void standTogether(Battle& battle, Outcome& outcome) {
    constexpr float kX = 100;
    constexpr float kY = 250;
    battle.field.allies.each([&](Actor& ally) {
        ally.transform.x = kX;
        ally.transform.y = kY;
        outcome.entries.push_back(
            Order{&ally, orders::Change{.kind = orders::ChangeKind::Combine}});
    });
}

void standApart(Battle& battle, Outcome& outcome) {
    const std::vector<CharacterRecord>& members = battle.quest.allyDeck.members;
    battle.field.allies.each([&](Actor& ally) {
        // Of some forms the server tells nothing: they stand and strike as the member does.
        const auto place = static_cast<size_t>(ally.originalSlotIndex);
        const CharacterRecord* const own = recordInForce(battle, ally);
        // The member's record stands in only when there is none of his own. A negative
        // originalSlotIndex becomes a huge size_t and fails the range check too; then no strikes
        // are filled in, but the ally still gets his BreakUp order.
        const CharacterRecord* const record =
            own || place >= members.size() ? own : &members[place];
        if (record) {
            fillStrikes(ally, *record);
            sendHome(ally, *record);
        }
        outcome.entries.push_back(
            Order{&ally, orders::Change{.kind = orders::ChangeKind::BreakUp}});
    });
}

// Who stands with the target takes more than all others.
void spread(Battle& battle, const CombinedAttack& part, const Actor& target, double forAll,
            std::vector<Struck>& struck) {
    battle.field.enemies.each([&](Actor& enemy) {
        const bool isMeant =
            part.others == "all" ||
            (part.others == "row" && enemy.transform.row == target.transform.row) ||
            (part.others == "column" && enemy.transform.column == target.transform.column);
        // With forAll 0.5 and coefficientForOthers 0.25, an enemy in the meant row gets 0.75 and
        // the rest 0.5. With forAll 0 the rest come to 0 and are left out.
        const double share = forAll + (isMeant ? part.coefficientForOthers : 0);
        if (&enemy != &target && enemy.isStanding() && share > 0) {
            struck.push_back({&enemy, share});
        }
    });
}

}  // namespace

bool canCombine(const Battle& battle, const Actor& captain) {
    const BattleField& field = battle.field;
    return captain.uniqueAbnormalState.combineCoolingTurns <= 0 && !field.isCombined() &&
           !field.status.fortressActive && !field.status.isInForce(StateKind::CaptainExchange) &&
           field.allies.count(canJoin) == Party::PLACES;
}

void combine(Battle& battle, Actor& captain, Outcome& outcome) {
    const PassiveEffect* const effect = ownEffect(battle, captain, CaptainEffect::Combine);
    // Who combines for no turn at all would never stand apart again.
    const int turns = effect ? turnsIn(*effect, "combine_turn") : 0;
    if (turns > 0) {
        // Only the captain gets the count, which is how combinerOf finds him later. His rest is
        // kept aside until breakUp, so it isn't worn down while the party still fights as one.
        captain.uniqueAbnormalState.combineTurns = turns;
        captain.uniqueAbnormalState.combineReservedCoolingTurns = turnsIn(*effect, "cooling_turn");
        standTogether(battle, outcome);
        refreshReadiness(battle, outcome);
    }
}

void countDownCombination(Battle& battle, Outcome& outcome) {
    bool isOver = false;
    battle.field.allies.each([&isOver](Actor& ally) {
        CharacterForm& form = ally.uniqueAbnormalState;
        // The rest goes down before breakUp can start a new one, so a rest that begins in this
        // call keeps its full length. While an ally is blown away, his stands still.
        form.combineCoolingTurns -= form.combineCoolingTurns > 0 && !ally.isBlownAway();
        // The last turn is left at 1 instead of going to 0, because breakUp gives rest only to an
        // ally whose combineTurns are still above 0. With combine_turn 3, the first two calls
        // bring it to 2 and 1, and the third ends the combination.
        isOver |= form.combineTurns == 1;
        form.combineTurns -= form.combineTurns > 1;
    });
    if (isOver) {
        breakUp(battle, outcome);
    }
}

void breakUp(Battle& battle, Outcome& outcome) {
    if (!battle.field.isCombined()) {
        return;
    }
    battle.field.allies.each([](Actor& ally) {
        CharacterForm& form = ally.uniqueAbnormalState;
        // Turns are cleared before standApart and refreshBonuses run, so combinerOf finds nobody
        // by then.
        if (std::exchange(form.combineTurns, 0) > 0) {
            form.combineCoolingTurns = std::exchange(form.combineReservedCoolingTurns, 0);
        }
    });
    standApart(battle, outcome);
    refreshBonuses(battle, outcome);
}

const Actor* combinerOf(const BattleField& field) {
    return field.allies.find(
        [](const Actor& ally) { return ally.uniqueAbnormalState.combineTurns > 0; });
}

CharacterType typeInCombination(const Battle& battle, const Actor& ally) {
    return ally.isPartners ? typeOfPartners(battle, ally) : typeOf(partInForce(battle, ally));
}

void strikeTogether(const Battle& battle, Actor& ally) {
    const Actor* const captain = combinerOf(battle.field);
    const CharacterType type = typeInCombination(battle, ally);
    const std::vector<CharacterRecord>& records = battle.quest.allyDeck.combinationStatuses;
    const auto record = std::ranges::find_if(records, [&](const CharacterRecord& each) {
        // Without a captain no record matches, and the ally keeps the strikes he has. The same
        // goes for a type that has no record under this captain's place.
        return captain && each.parentIndex == captain->originalSlotIndex &&
               each.characterType == static_cast<int>(type);
    });
    // Of the partner's attacks only the outcome is told.
    if (!ally.isPartners && record != records.end()) {
        fillStrikes(ally, *record);
    }
}

void closeCombinedAttack(Battle& battle) {
    battle.taps.areOver |= battle.field.isCombined() && battle.taps.attackOrder.size() <= 1;
}

std::vector<Struck> struckBy(Battle& battle, const Actor& attacker, Actor& target) {
    std::vector<Struck> struck{{&target}};
    if (attacker.team != Team::Allies) {
        return struck;
    }
    const bool strikesAll = isUnder(battle.field, attacker, StateKind::WholeAttack);
    const CombinedAttack* const part = partInForce(battle, attacker);
    if (part && part->kind == 2) {
        // The part sets the target's own share too. If the attacker strikes all besides, the other
        // standing enemies get part->coefficient, with coefficientForOthers on top for those whom
        // part->others names.
        struck.front().share = part->coefficient;
        spread(battle, *part, target, strikesAll ? part->coefficient : 0, struck);
    }
    // A single entry means that the part has brought in nobody else, so the plain whole attack
    // takes over with CombinedAttack's default share. Without the size check enemies could be
    // listed twice.
    if (struck.size() == 1 && strikesAll) {
        spread(battle, {.others = "all"}, target, 0, struck);
    }
    return struck;
}

}  // namespace Quest
