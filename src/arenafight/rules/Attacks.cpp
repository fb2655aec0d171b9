/*
 * Carries out an attack, from the draws of chance to the release of both fighters. beginAttack
 * draws what will happen and keeps it in the motion, attack counts ticks and calls strike at the
 * marked ones, and endAttack undoes the locks. A combo shows several blows, but one of them does
 * the harm. If the target can then strike back, isCountered is set on the attacker, and the
 * Counter motion pays it out through strikeBack.
 */
#include "arenafight/rules/Attacks.h"

#include <algorithm>
#include <array>

#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Harm.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/Values.h"
#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

// The ages of an attack, in ticks, at which its blows land. They must ascend, since attack looks
// them up by bisection, and there must be at least one, since beginAttack takes the last.
const std::vector<int>& marksOf(const FightState& fight, const Fighter& fighter) {
    return fight.facts->fighters[static_cast<size_t>(fighter.id)].marks;
}

void cry(FightState& fight, const Fighter& fighter) {
    const int voices = fight.facts->fighters[static_cast<size_t>(fighter.id)].attackVoices;
    if (voices > 0) {
        fight.tell({.kind = EventKind::Voice,
                    .who = fighter.id,
                    .value = static_cast<int>(VoiceKind::Attack),
                    .detail = fight.random.below(voices)});
    }
}

FighterCount countOf(float factor) {
    constexpr float kHeavy = 0.9f;
    constexpr float kFull = 1.5f;
    return factor == kHeavy  ? FighterCount::HeavyAttacks
           : factor == kFull ? FighterCount::FullAttacks
                             : FighterCount::NormalAttacks;
}

void harmBy(FightState& fight, Fighter& fighter, Fighter& target, const Motion& motion) {
    int changes = 0;
    const int harm = strikeHarm(fight, fighter, target, motion, changes);
    // The event carries the harm before shields; hurt gets what pastShields leaves of it.
    fight.tell({.kind = EventKind::Harm,
                .by = fighter.id,
                .who = target.id,
                .value = harm,
                .detail = changes});
    // The fall has to wait, as more blows of the combo may follow; strike or endAttack calls
    // checkFall for it.
    hurt(fight, target, pastShields(fight, target, harm), fighter.id, FallCheck::Later);
    if (motion.isCritical) {
        fight.count(fighter.id, FighterCount::Criticals);
    }
    if (motion.isGuarded) {
        fight.count(target.id, FighterCount::Guards);
    }
    fight.count(fighter.id, countOf(motion.factor));
    // Asked after hurt, so a target whose health is used up by now gives nothing back.
    fighter.isCountered = canStrikeBack(target) && target.team != fighter.team;
}

void strike(FightState& fight, Fighter& fighter, Motion& motion) {
    Fighter& target = fight[motion.target];
    // Leaving here doesn't raise struck, and from that endAttack knows that blows were left out.
    if (!fight.isOnField(target.id) || !target.stands() || target.isReviving) {
        return;
    }
    const int marks = static_cast<int>(marksOf(fight, fighter).size());
    // Number of the blow that does harm: the third for a combo of 7 with 5 marks, the first for a
    // combo of 4 or less.
    const int harmful = std::clamp(fighter.description->combo - 4, 1, marks);
    if (!motion.isMissed) {
        const HitKind kind = motion.isCritical
                                 ? motion.isGuarded ? HitKind::CriticalGuarded : HitKind::Critical
                             : motion.isGuarded ? HitKind::Guarded
                                                : HitKind::Normal;
        fight.tell({.kind = EventKind::Struck,
                    .by = fighter.id,
                    .who = target.id,
                    .value = static_cast<int>(kind)});
        stagger(fight, target);
    }
    if (++motion.struck == harmful) {
        if (motion.isMissed) {
            fight.tell({.kind = EventKind::Missed, .by = fighter.id, .who = target.id});
        } else if (target.stands()) {
            harmBy(fight, fighter, target, motion);
        }
    }
    if (motion.struck == marks) {
        if (motion.knocksBack && !target.isBoss && target.stands() && !target.isHeld) {
            startAnew(fight, target,
                      {{.kind = MotionKind::KnockBack},
                       {.kind = MotionKind::Finish},
                       {.kind = MotionKind::Tired}});
            fight.count(fighter.id, FighterCount::KnockBacks);
        }
        checkFall(fight, target, fighter.id);
    }
}

// Here the fighter is the one who attacked, and the striker pays him back. The product is cut
// before armour is taken off, and at least 1 remains: a factor of 0.5 and an attack of 301 give
// 150 before armour.
void strikeBack(FightState& fight, Fighter& fighter, const Fighter& striker) {
    const float strength = striker.states.counterFactor * static_cast<float>(attackOf(striker));
    const int harm = std::max(1, pastArmour(fighter, cut(strength)));
    fighter.isCountered = false;
    fight.tell({.kind = EventKind::Harm, .by = striker.id, .who = fighter.id, .value = harm});
    hurt(fight, fighter, pastShields(fight, fighter, harm), striker.id, FallCheck::Later);
}

}  // namespace

void beginAttack(FightState& fight, Fighter& fighter, Motion& motion) {
    constexpr int kLikely = 100;
    constexpr int kUnlikely = 50;
    constexpr int kAnnouncement = 30;
    Fighter& target = fight[motion.target];
    fighter.isLocked = target.isLocked = true;
    if (target.stands()) {
        target.facing = reversed(motion.facing);
    }
    cry(fight, fighter);
    FightRandom& random = fight.random;
    // All four draws are made in this order even if the attack misses, so the chance is used up
    // alike in both cases. They are per mille: 100 and a raise of 50 make 150, or 15 in a hundred.
    // Guarding depends on the target's raise, the rest on the attacker's.
    motion.knocksBack = random.happensPerMille(kLikely + raiseOf(fighter, Raise::KnockBack));
    motion.isCritical = random.happensPerMille(kLikely + raiseOf(fighter, Raise::Critical));
    motion.isMissed = random.happensPerMille(kUnlikely + raiseOf(fighter, Raise::Miss));
    motion.isGuarded = random.happensPerMille(kLikely + raiseOf(target, Raise::Guard));
    if (motion.isMissed) {
        motion.knocksBack = motion.isCritical = motion.isGuarded = false;
    }
    motion.delay = motion.factor > 1 ? kAnnouncement : 0;
    // Lasts at least until the last mark: 40 ticks with a last mark at 52 become 52.
    motion.length = std::max(fight.facts->fighters[static_cast<size_t>(fighter.id)].attackTicks,
                             marksOf(fight, fighter).back());
}

void attack(FightState& fight, Fighter& fighter, Motion& motion) {
    if (motion.delay > 0) {
        --motion.delay;
    } else {
        ++motion.age;
        if (std::ranges::binary_search(marksOf(fight, fighter), motion.age)) {
            strike(fight, fighter, motion);
        }
    }
}

void endAttack(FightState& fight, Fighter& fighter, const Motion& motion) {
    Fighter& target = fight[motion.target];
    // The last blow was never counted, so strike hasn't looked at the fall that harmBy put off.
    if (motion.struck < static_cast<int>(marksOf(fight, fighter).size())) {
        checkFall(fight, target, fighter.id);
    }
    fighter.isLocked = fighter.isBoss && fighter.attackers > 0;
    // Takes back what Decision::strike added for a boss when it queued the attack; he stays locked
    // until his last attacker is done.
    target.attackers = std::max(0, target.attackers - (target.isBoss ? 1 : 0));
    target.isLocked = target.attackers > 0;
    target.target = fighter.id;
}

void beginCounter(FightState& fight, Fighter& fighter, Motion& motion) {
    const Fighter& striker = fight[motion.target];
    if (fight.isOnField(striker.id) && striker.stands() && striker.health > 0) {
        strikeBack(fight, fighter, striker);
    } else {
        fighter.isCountered = false;
        motion.length = 1;
    }
}

void endCounter(FightState& fight, Fighter& fighter, const Motion& motion) {
    // A counter dropped before it began still does its harm if it is due.
    if (!motion.hasBegun && fighter.isCountered) {
        strikeBack(fight, fighter, fight[motion.target]);
    }
    // A blow back is no attack: nobody counts as the killer, or stands still for it.
    checkFall(fight, fighter, NOBODY);
}

bool canStrikeBack(const Fighter& fighter) {
    return fighter.has(State::Countering) && fighter.stands() && fighter.health > 0;
}

void stagger(FightState& fight, Fighter& target) {
    if (target.action == Action::UsesSkill || !target.stands()) {
        return;
    }
    if (target.isBoss || target.health < 1) {
        startAnew(fight, target, {{.kind = MotionKind::Wait}});
        checkFall(fight, target, NOBODY);
    } else {
        startAnew(fight, target, {{.kind = MotionKind::Stagger}, {.kind = MotionKind::Wait}});
    }
}

bool canBeAttacked(const FightState& fight, FighterId id) {
    const Fighter& fighter = fight[id];
    if (id == NOBODY || !fighter.stands()) {
        return false;
    }
    const bool isAttacking =
        !fighter.motions.empty() && fighter.motions.front().kind == MotionKind::Attack;
    if (!fighter.isBoss || isAttacking) {
        return !fighter.isBusy();
    }
    // A busy boss can be chosen if somebody attacks him already. The number of his timers limits
    // his attackers, and nobody may choose him while he is first in the order.
    return (fighter.attackers > 0 || !fighter.isBusy()) &&
           fighter.attackers < static_cast<int>(fighter.timers.size()) && !fighter.isReviving &&
           (fight.order.empty() || fight.order.front().who != id);
}

Place placeOfAttack(const Fighter& attacker, const Fighter& target) {
    constexpr std::array<int, 5> kWidths{75, 75, 75, 120, 180};
    constexpr float kHalfScreen = 160;
    const auto widthOf = [&](const Fighter& fighter) {
        return static_cast<float>(kWidths[static_cast<size_t>(fighter.description->unitSize) - 1]);
    };
    // Widths of 75 and 120 make a base of 97.5. Reach 0 then gives 68.25, reach 1 gives 97.5,
    // reach 2 the lesser of 175.5 and 122.5, reach 3 the lesser of 204.75 and 175.
    const float own = widthOf(attacker);
    const float half = widthOf(target) * 0.5f;
    const float base = own * 0.5f + half;
    float away = 0;
    switch (attacker.description->reach) {
    case 0: away = base * 0.7f; break;
    case 1: away = base; break;
    case 2: away = std::min(base * 1.8f, kHalfScreen - own * 0.5f); break;
    case 3: away = std::min(base * 2.1f, kHalfScreen + own * 0.2f); break;
    default: break;
    }
    // Keeps him at least half the target's width away: 75 against 180 with reach 0 gives 89.25,
    // which becomes 90. An unknown reach gets this distance too.
    away = std::max(away, half);
    const bool isLeft = (attacker.team == Team::Own) != attacker.has(State::Confused);
    return {target.place.x + (isLeft ? -away : away), target.place.y};
}

}  // namespace arenafight
