/*
 * Works out what one hit does, from the attacker's strength to the health it takes. A chain of
 * steps passes a single Work along, each step changing its damage, until the last one or one that
 * ends it. dealtBy surrounds the chain: it handles barriers and locks before, and afterwards lets
 * dealtToEnemy or dealtToAlly apply what the target holds against the hit. Hits of one attack have
 * to come in order, since the first one reports and resets things for the rest. explainDamage runs
 * the same chain and writes down the damage after each step.
 */
#include "battle/rules/HitDamage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainValues.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/MemberValues.h"
#include "battle/passives/Protection.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Shields.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/rules/Territories.h"
#include "battle/special/SpecialActions.h"
#include "framework/core/TextFormat.h"

namespace Quest {
namespace {

// A hit on its way through the chain.
struct Work {
    Battle& battle;
    const Hit& hit;
    Outcome& outcome;
    // strike sets it and shareOut reads it; later steps change only the damage.
    int64_t power = 0;
    double damage = 0;
    // It stays 1 for enemies' hits, as only allies get a factor in the attribute step.
    float attribute = 1;
    // Nothing of it is left, or nothing more can change it.
    bool isOver = false;

    // The members from here on are filled from those above them, in the order of declaration.
    // firstOutcome has to stay before penetratesAll, which uses it.
    const Actor& attacker = hit.attacker;
    const Actor& target = hit.target;
    bool isAlly = attacker.team == Team::Allies;
    bool isStealthy = attacker.uniqueParameter.stealthTurns > 0;
    // Who has changed the attack is seen with its first hit.
    Outcome* firstOutcome = hit.index == 0 ? &outcome : nullptr;
    // Takes what later hits would report again, where a function needs an outcome.
    Outcome unseen = {};
    bool penetratesAll = penetrates(battle, attacker, target, firstOutcome);

    int64_t whole() const { return scaled(1, damage); }
    Purpose purpose() const {
        return {&attacker, &target, &hit.tap, hit.index, hit.count, attribute, &outcome};
    }
};

// What a well timed tap adds to each hit, as a share of the whole attack.
double timingBonus(double power, Timing timing) {
    // An attack of 1000 gives about 900 for a perfect tap, 594 for a great one and 297 for a good
    // one.
    const double whole = power * 0.9f;
    switch (timing) {
    case Timing::Good: return whole * 0.33f;
    case Timing::Great: return whole * 0.66f;
    case Timing::Perfect:
    case Timing::HungryPerfect:
    case Timing::ToyPerfect: return whole;
    default: return 0;
    }
}

void strike(Work& work) {
    work.power = attackWithStates(work.battle, work.attacker, &work.hit.tap, work.firstOutcome);
    work.damage = static_cast<double>(work.power);
}

// The attack is shared out among its hits, rounded up; the bonus comes whole with each.
void shareOut(Work& work) {
    // Adding the count less 1 before dividing rounds up: 1000 in 3 hits makes 334 each. With a
    // perfect tap each hit gets 900 more, so 1234. A hit whose index is beyond the count keeps the
    // whole attack and gets no bonus.
    if (work.hit.index < work.hit.count) {
        const double power = static_cast<double>(work.power);
        const double bonus = timingBonus(power, work.attacker.lastTapTiming);
        work.damage = std::trunc((work.hit.count - 1 + power) / work.hit.count) +
                      std::ceil(static_cast<float>(bonus));
    }
}

void rush(Work& work) {
    work.damage = work.damage * work.hit.share * rushFactor(work.battle, work.attacker);
}

void chain(Work& work) {
    // A hungry ally gets nothing from the chain, and nothing from the stored last tap either.
    if (work.isAlly && !work.attacker.isHungry()) {
        work.damage *= static_cast<double>(work.hit.tap.chainValue);
    }
}

void slot(Work& work) {
    work.damage *= static_cast<double>(slotFactor(work.battle.field, work.attacker));
}

void attribute(Work& work) {
    if (work.isAlly) {
        // The factor is kept as well as applied, because the extra damage and every later Purpose
        // need it.
        work.attribute =
            attributeFactor(work.battle, work.attacker, work.target, work.firstOutcome);
        work.damage *= static_cast<double>(work.attribute);
    }
}

void weakType(Work& work) {
    if (work.isAlly) {
        work.damage *=
            static_cast<double>(weakTypeFactor(work.battle.field, work.attacker, work.target));
    }
}

void storedLastTap(Work& work) {
    if (work.isAlly && !work.attacker.isHungry()) {
        work.damage =
            static_cast<double>(withStoredLastTap(work.battle, work.attacker, work.whole()));
    }
}

void crew(Work& work) {
    // This eases only enemies' hits, and only the first hit of an attack tells of the crew's
    // skill.
    if (!work.isAlly && !penetrates(work.battle)) {
        work.damage =
            static_cast<double>(afterCrew(work.battle, TEAM_SKILL_DAMAGE_CUT, work.whole(),
                                          work.firstOutcome ? *work.firstOutcome : work.unseen));
    }
}

// What comes on top is limited by itself.
int64_t limited(const Work& work, int64_t extra) {
    // The extra is first cut to the hit's share: 1000 at a share of 0.5 goes into the limit as
    // 500.
    return afterOneDamage(work.battle, work.attacker, scaled(extra, work.hit.share),
                          DamageKind::Skill, true);
}

void extra(Work& work) {
    if (!work.isAlly) {
        return;
    }
    // The critical part is what the potentials add to the damage so far. It joins the hit without
    // going through limited, unlike the parts from states and members.
    const int64_t whole = work.whole();
    const int64_t critical =
        withPotentials(work.battle, ValueStep::CriticalDamage, whole, work.purpose()) - whole;
    // The cue is given only for the attacker's own target. dealtBy looks for it to learn whether
    // the attack was critical.
    if (critical > 0 && work.attacker.target.get() == &work.target) {
        work.outcome.entries.emplace_back(Cue{CueKind::CriticallyStruck, &work.hit.target});
    }
    const int64_t ofStates = stateExtraDamage(work.battle.field, work.attacker, work.hit.index,
                                              work.hit.count, work.attribute);
    const int64_t ofMembers = withMembers(work.battle, ValueStep::ExtraDamage, 0, work.purpose());
    work.damage +=
        static_cast<double>(critical + limited(work, ofStates) + limited(work, ofMembers));
}

void atLeastOne(Work& work) {
    // The cuts that follow start from at least 1, however small the factors before were.
    work.damage = std::max(1.0, work.damage);
}

void guardedSlots(Work& work) {
    work.damage =
        static_cast<double>(afterSlotCut(work.battle, work.target, work.attacker, work.whole()));
}

void reduction(Work& work) {
    if (!work.penetratesAll && !work.isStealthy) {
        // Reduction leaves at least 1, but evasion may still make it 0. The chain must end then,
        // since the territory step would lift the hit to 1 again.
        const int64_t reduced =
            afterReduction(work.battle, work.target, work.attacker, work.whole());
        work.damage = static_cast<double>(
            afterEvasion(work.battle, work.target, work.attacker, std::max<int64_t>(1, reduced)));
        work.isOver = work.damage <= 0;
    }
}

bool penetratesArmour(const Work& work) {
    const Actor& attacker = work.attacker;
    const BattleField& field = work.battle.field;
    return isHungryCaptain(work.battle, attacker) ||
           (field.status.state(StateKind::AttackPenetration).armorPenetration &&
            isUnder(field, attacker, StateKind::AttackPenetration));
}

void armour(Work& work) {
    // Armour holds only against allies. penetratesAll isn't asked here: getting through armour has
    // conditions of its own.
    if (work.isAlly && !work.isStealthy && !penetratesArmour(work)) {
        work.damage = static_cast<double>(afterArmour(work.battle, work.target, work.whole()));
    }
}

void ailments(Work& work) {
    if (!work.isAlly) {
        return;
    }
    // One Purpose serves all three families, but each starts from what the one before it left, so
    // changing their order may change the result.
    const Purpose purpose = work.purpose();
    int64_t damage = work.whole();
    damage = withCaptains(work.battle, ValueStep::DamageDealt, damage, purpose);
    damage = afterAilments(work.battle, work.target, damage);
    damage = withSupporters(work.battle, ValueStep::DamageDealt, damage, purpose);
    work.damage =
        static_cast<double>(withMembers(work.battle, ValueStep::DamageDealt, damage, purpose));
}

void stealth(Work& work) {
    // This comes after reduction and armour, so neither lessens it; only its own limit does.
    if (work.isStealthy) {
        work.damage +=
            static_cast<double>(limited(work, stealthDamage(work.battle, work.purpose())));
    }
}

void territory(Work& work) {
    // Whatever a territory takes off, a hit that gets this far does at least 1.
    work.damage = static_cast<double>(std::max<int64_t>(
        1, afterTerritories(work.battle.field, work.target, work.attacker, work.whole())));
}

// The order counts: each step cuts off what its product leaves over.
struct Step {
    const char* name;
    void (*work)(Work& work);
};
// strike has to be first, as it sets the power that shareOut divides, and the attribute has to
// come before the extra damage, which uses its factor. The names are what explainDamage writes.
constexpr std::array kSteps{
    Step{"attack", strike},
    Step{"share of the hit, and the tap's bonus", shareOut},
    Step{"rush", rush},
    Step{"chain", chain},
    Step{"slot", slot},
    Step{"attribute", attribute},
    Step{"weak type", weakType},
    Step{"stored last tap", storedLastTap},
    Step{"critical and additional damage", extra},
    Step{"the crew's common skill", crew},
    Step{"at least 1", atLeastOne},
    Step{"guarded slots and attackers", guardedSlots},
    Step{"reduction and evasion", reduction},
    Step{"armour", armour},
    Step{"ailing enemies, passive skills", ailments},
    Step{"stealth", stealth},
    Step{"territories", territory},
};

// The visitor sees the damage after each step, also after the one that ends the chain.
template <class Visit>
int64_t work(Battle& battle, const Hit& hit, Outcome& outcome, const Visit& visit) {
    Work work{battle, hit, outcome};
    for (const Step& step : kSteps) {
        step.work(work);
        visit(step.name, work.damage);
        if (work.isOver) {
            break;
        }
    }
    return work.whole();
}

// What an enemy does to an ally after the hit itself.
Dealt dealtToAlly(Battle& battle, const Hit& hit, int64_t damage, Outcome& outcome) {
    const Purpose purpose{&hit.attacker, &hit.target, &hit.tap, hit.index, hit.count, 1, &outcome};
    const bool passesAll = penetrates(battle);
    // The repelled actor is forgotten once for each attack, before any of its hits is parried.
    if (hit.index == 0) {
        battle.memory.repelledActor = nullptr;
    }
    // A hit that was evaded arrives as 0 and has to stay so; within the branch each family leaves
    // at least 1.
    if (!passesAll && damage > 0) {
        for (const auto family : {withCaptains, withPotentials, withSupporters}) {
            damage = std::max<int64_t>(1, family(battle, ValueStep::DamageTaken, damage, purpose));
        }
        if (hit.index == 0) {
            tieProtection(battle, hit.attacker, hit.target, false, outcome);
        }
    }
    Outcome unseen;
    // Only the first hit reports what raises the damage. The last argument says whether more hits
    // of the same attack follow.
    damage = amplifiedForParty(battle, damage, hit.index == 0 ? outcome : unseen,
                               hit.index + 1 < hit.count);
    int64_t fended = 0;
    if (!passesAll) {
        // Parrying comes before the fortress, so the fortress only meets what is still felt. If
        // 500 are felt and 300 get through, 200 are fended.
        const int64_t felt =
            parried(battle, hit.target, hit.attacker, damage, outcome, hit.damageBefore);
        damage = afterFortress(battle, felt, outcome);
        fended = felt - damage;
    }
    if (damage > 0) {
        // Guts come last, because they have to judge the damage that would really reach the party.
        damage = std::max<int64_t>(0, afterGuts(battle, hit.target, hit.attacker, damage, outcome));
    }
    return {.damage = damage, .shown = damage, .fended = fended};
}

// Beyond a trillion in a turn it takes ever more to do the same damage.
int64_t afterTrillions(const Battle& battle, const Hit& hit, int64_t damage) {
    constexpr int64_t kBand = 1'000'000'000'000;
    constexpr double kStep = 10;
    // dealtBy adds each hit to this sum, so many small hits reach the bound just as one great hit
    // does.
    int64_t taken = hit.target.turnDamageTaken;
    if (taken + damage <= kBand || damage <= 0) {
        return damage;
    }
    const Penetration beyond = getPenetration(battle);
    // Penetration softens the slope: rates that add up to 0.5 let 0.15 of the damage through in
    // the first band instead of 0.1.
    const double ease = 1 + (beyond.attribute.rate + beyond.type.rate) + beyond.levels;
    int64_t dealt = std::max<int64_t>(0, kBand - taken);
    double rest = static_cast<double>(damage - dealt);
    taken += dealt;
    // Each further trillion counts a tenth, a twentieth, and so on.
    while (rest >= 1) {
        // With an ease of 1 and nothing taken yet, 16 trillion do 1 in full. Of the other 15, 10
        // fill the second trillion at a tenth, and the last 5 count a twentieth, 0.25, which makes
        // 2.25 trillion.
        const int64_t band = std::max<int64_t>(1, taken / kBand);
        const double factor = ease / (kStep * static_cast<double>(band));
        const int64_t room = kBand - taken % kBand;
        const double part = rest * factor;
        if (part <= static_cast<double>(room)) {
            return dealt + std::max<int64_t>(1, scaled(1, part));
        }
        dealt += room;
        taken += room;
        rest = std::trunc(rest - static_cast<double>(room) / factor);
    }
    return dealt;
}

// Nothing in front of the target holds the hits.
bool passesAll(const Battle& battle, const Actor& target, const Actor& attacker) {
    return penetrates(battle, attacker, target) || attacker.uniqueParameter.stealthTurns > 0;
}

// Only those who are able to break barriers harm one that they pass.
bool sparesBarrier(const Battle& battle, const Hit& hit) {
    // An attacker who can break barriers also counts as passing them in hitsPassBarrier, so he has
    // to be ruled out here.
    return hit.target.abnormalState.barrier.isUp() && !passesBarriers(battle, hit.attacker) &&
           hitsPassBarrier(battle, hit.target, hit.attacker);
}

Dealt dealtToEnemy(Battle& battle, const Hit& hit, int64_t damage, bool isBarrierSpared,
                   Outcome& outcome) {
    Actor& attacker = hit.attacker;
    Actor& target = hit.target;
    // What raises the damage works on the hit alone; the part from special actions is added after
    // parrying and isn't raised here.
    damage = feltBy(battle, target, attacker, damage);
    const int64_t added = specialDamage(battle, hit);
    // Breaking a barrier is reported once for an attack, and only where one is up.
    const bool isSeen = hit.index == 0 && target.abnormalState.barrier.isUp();
    const bool breaksBarriers = passesBarriers(battle, attacker, isSeen ? &outcome : nullptr);
    if (!passesAll(battle, target, attacker)) {
        damage =
            parried(battle, hit.target, hit.attacker, damage, outcome, hit.damageBefore) + added;
        // A spared barrier neither holds the hit nor suffers from it.
        if (!breaksBarriers && !isBarrierSpared) {
            damage = afterBarrier(target, attacker, damage, outcome);
        }
    } else {
        damage += added;
    }
    if (breaksBarriers) {
        // The hit passes, and the barrier suffers all the same.
        afterBarrier(target, attacker, damage, outcome, false);
    }
    // Three amounts part ways from here: the damage before easing, which is normally shown, what
    // is dealt after the trillions, and what guts and limits then allow.
    int64_t shown = damage;
    int64_t dealt = afterTrillions(battle, hit, damage);
    const bool isEased = dealt != damage;
    // Guts hold against the hit itself, not against what special actions add to it.
    const int64_t base = damage - added;
    if (base > 0 && !attacker.isHungry()) {
        // The extra is what the special actions still do after easing. With 700 of damage, 200 of
        // it added, guts are asked about 500; if they leave 99, 299 are dealt.
        const int64_t extra = std::max<int64_t>(0, dealt - afterTrillions(battle, hit, base));
        const int64_t left = afterGuts(battle, target, attacker, dealt - extra, outcome);
        if (left != dealt - extra) {
            // Added damage still goes through after guts have held, so gutsUsed stays set only
            // where nothing was added.
            target.abnormalState.gutsUsed &= added == 0;
            dealt = left + extra;
            // Without easing the number follows what is dealt. An eased hit keeps its greater
            // number, unless nothing at all is dealt.
            shown = !isEased ? dealt : dealt != 0 ? shown : added;
        }
    }
    const int64_t allowed = afterLimit(battle, target, dealt);
    // A limit that cuts the damage also changes the number, except that an eased hit keeps its own
    // as long as something gets through.
    return {allowed, allowed == dealt || (isEased && allowed != 0) ? shown : allowed};
}

}  // namespace

// A hit that does nothing stays at 0; any other does at least 1, even where the enemy resists the
// attacker's type.
int64_t feltBy(const Battle& battle, const Actor& enemy, const Actor& attacker, int64_t damage) {
    if (damage <= 0) {
        return damage;
    }
    damage = amplified(battle, enemy, damage, DamageKind::Attack);
    damage = withBounty(battle, attacker, enemy, damage);
    return std::max<int64_t>(1, scaled(damage, typeResistance(battle.field, attacker)));
}

// Piercing, stealth, breaking barriers and toys are each enough by themselves.
bool hitsPassBarrier(const Battle& battle, const Actor& enemy, const Actor& attacker) {
    return passesAll(battle, enemy, attacker) || passesBarriers(battle, attacker) ||
           attacker.uniqueAbnormalState.toyTurns > 0 || hasToys(battle, attacker);
}

int64_t damageOf(Battle& battle, const Hit& hit, Outcome& outcome) {
    return work(battle, hit, outcome, [](const char*, double) {});
}

// What the steps report goes into an outcome of its own, which is dropped at the end.
std::string explainDamage(Battle& battle, const Hit& hit) {
    std::string text;
    Outcome outcome;
    work(battle, hit, outcome, [&text](const char* name, double damage) {
        text += formatText("%s: %.2f\n", name, damage);
    });
    return text;
}

Dealt dealtBy(Battle& battle, const Hit& hit, Outcome& outcome) {
    // This has to be asked before strikeBarrier, which works on the same barrier. A spared barrier
    // isn't struck, so such a hit doesn't count as timed.
    const bool isBarrierSpared = sparesBarrier(battle, hit);
    const bool wasTimed = !isBarrierSpared && strikeBarrier(hit.target, hit.attacker,
                                                            hit.index == 0, hit.isTimed, outcome);
    if (hit.wearsLocks && hit.attacker.team == Team::Allies &&
        hit.attacker.target.get() == &hit.target) {
        wearLocks(battle, hit.attacker, outcome);
    }
    // The place is remembered after the locks are worn, so that only entries made by the chain are
    // searched for the critical cue.
    const size_t first = outcome.entries.size();
    const int64_t damage = damageOf(battle, hit, outcome);
    // A new attack begins with the first hit on its own target, not on others whom it strikes.
    const bool isNewAttack = hit.index == 0 && hit.attacker.target.get() == &hit.target;
    bool& isCritical = hit.attacker.status.struckCritically;
    // One critical hit marks the whole attack: later hits keep the mark, and the next attack's
    // first hit on its own target sets it anew.
    isCritical = (isCritical && !isNewAttack) || hasCue(outcome, CueKind::CriticallyStruck, first);
    Dealt dealt = hit.target.team == Team::Enemies
                      ? dealtToEnemy(battle, hit, damage, isBarrierSpared, outcome)
                      : dealtToAlly(battle, hit, damage, outcome);
    dealt.sparesBarrier = isBarrierSpared;
    dealt.wasTimed = wasTimed;
    // The hit is added only now, since afterTrillions needs the sum as it was before this hit.
    hit.target.turnDamageTaken += dealt.damage;
    return dealt;
}

}  // namespace Quest
