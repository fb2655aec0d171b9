/*
 * Runs the queue of motions that each fighter has. moveOn() takes the front motion through one
 * tick: it begins it if needed, lets it do its step and ends it once its length is reached. What a
 * kind of motion does at these points stands in one table, indexed by the kind. enqueue(),
 * putNext() and startAnew() change the queue, and may do so from within a running motion, which is
 * why every motion they add gets a serial number of its own.
 */
#include "arenafight/rules/Motions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <utility>

#include "arenafight/rules/Attacks.h"
#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/RunningEffects.h"
#include "arenafight/rules/Skills.h"
#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

// Where somebody is put once he has been thrown out.
constexpr Place kNowhere{-200, -200};

// While one fighter uses a skill, the motions that ask this stand still for everyone but him.
bool isOtherUsingSkill(const FightState& fight, const Fighter& fighter) {
    return fight.skillUser != NOBODY && fight.skillUser != fighter.id;
}

void beginWalk(FightState&, Fighter& fighter, Motion& motion) {
    constexpr double kPointsPerTick = 15;
    motion.from = fighter.place;
    // The length is at least 1: walk() divides by it, and a length of 0 would mean a motion
    // without an end. A way of 100 points gives 100 / 15 + 0.5, about 7.17, before the cut.
    motion.length = std::max(1, cut(pointsBetween(motion.from, motion.to) / kPointsPerTick + 0.5));
}

void walk(FightState& fight, Fighter& fighter, Motion& motion) {
    if (isOtherUsingSkill(fight, fighter)) {
        // The age doesn't grow either, so the walk goes on later from the same point.
        return;
    }
    ++motion.age;
    const float done = static_cast<float>(motion.age) / static_cast<float>(motion.length);
    // Worked out anew from both ends instead of adding up steps, so rounding errors don't pile up
    // and he stands exactly on the goal when the age reaches the length.
    fighter.place = {motion.from.x * (1 - done) + motion.to.x * done,
                     motion.from.y * (1 - done) + motion.to.y * done};
}

void beginKnockBack(FightState&, Fighter& fighter, Motion& motion) {
    constexpr int kColumns = 2;
    motion.from = fighter.place;
    // Own fighters are pushed towards column 1, the others towards the last one. An own fighter in
    // column 2 would come to 0 and is kept in 1.
    const int column = fighter.cell.column + (fighter.team == Team::Own ? -kColumns : kColumns);
    fighter.cell.column = std::clamp(column, 1, COLUMNS);
}

void flyBack(FightState& fight, Fighter& fighter, Motion& motion) {
    // Distances from the starting point, not from tick to tick. They cover ages 0 to 20 of the 26
    // ticks; after that he stays where he is.
    constexpr std::array<float, 21> kWay{7,  14, 22, 30, 38, 46,  52,  60,  66,  72, 77,
                                         82, 86, 90, 94, 98, 100, 102, 105, 108, 110};
    constexpr float kRise = 0.8f;
    if (isOtherUsingSkill(fight, fighter)) {
        return;
    }
    // Counted only when no other's skill holds him up, so a pause makes the motion last longer. At
    // age 10 he is 77 points to the side and 8 points up or down from where he started.
    const auto step = static_cast<size_t>(motion.age++);
    const bool isOwn = fighter.team == Team::Own;
    // Nobody flies over the edge.
    if (step < kWay.size() && (isOwn ? fighter.cell.column > 1 : fighter.cell.column < COLUMNS)) {
        const float sign = isOwn ? -1 : 1;
        fighter.place = {motion.from.x + sign * kWay[step],
                         motion.from.y + sign * kRise * static_cast<float>(step)};
    }
}

// Being knocked back costs him the progress of his timers, unless he is held. This also happens
// when startAnew() cuts the motion short.
void endKnockBack(FightState&, Fighter& fighter, const Motion&) {
    if (!fighter.isHeld) {
        std::ranges::fill(fighter.timers, 0);
    }
}

// The shares of all poisons are added before the cut, so fractions are lost once and not per
// poison. The event tells the harm before shields take their part.
void beginPoison(FightState& fight, Fighter& fighter, Motion&) {
    float share = 0;
    for (const PoisonEntry& poison : fighter.states.poisons) {
        share += poison.share;
    }
    const int harm = std::max(0, cut(share * static_cast<float>(fighter.greatestHealth)));
    fight.tell({.kind = EventKind::Harm, .who = fighter.id, .value = harm});
    // The fall isn't checked yet: checkOwnFall() does that when the motion ends, so he first goes
    // through the motion.
    hurt(fight, fighter, pastShields(fight, fighter, harm), NOBODY, FallCheck::Later);
}

void checkOwnFall(FightState& fight, Fighter& fighter, const Motion&) {
    checkFall(fight, fighter, NOBODY);
}

void loseGauge(FightState&, Fighter& fighter, Motion&) {
    fighter.gauge = 0;
}

// Only for a skill that was taken away before it began. He would otherwise stay the skill's user,
// and the walks of the others would go on waiting for him.
void endSkill(FightState& fight, Fighter& fighter, const Motion& motion) {
    if (!motion.hasBegun && fight.skillUser == fighter.id) {
        fight.skillUser = NOBODY;
    }
}

// The length stays 0 until tick 31, so the motion can't end before its effects are used. If
// useBehaviour() answers 2, the length becomes 31 + 41 * 2 = 113; with 0 it is 31 and the motion
// ends in this same tick.
void act(FightState& fight, Fighter& fighter, Motion& motion) {
    constexpr int kActsAt = 31;
    constexpr int kTicksPerEffect = 41;
    if (++motion.age == kActsAt) {
        motion.length = kActsAt + kTicksPerEffect * useBehaviour(fight, fighter, motion.behaviour,
                                                                 motion.isConfused);
    }
}

// His claims go at the start of the fall, while his place in the order and his effects last until
// endFall().
void beginFall(FightState& fight, Fighter& fighter, Motion&) {
    dropClaims(fight, fighter);
}

void endFall(FightState& fight, Fighter& fighter, const Motion&) {
    // From here on moveOn() does nothing more for him.
    fighter.action = Action::Dead;
    leaveOrder(fight, fighter.id);
    switchEffects(fight, fighter.id, false);
}

// He may have fallen on his way out.
void endThrownOut(FightState& fight, Fighter& fighter, const Motion&) {
    if (fighter.action == Action::FliesOut) {
        fighter.action = Action::Out;
        fighter.place = kNowhere;
        forgetTarget(fight, fighter.id);
        switchEffects(fight, fighter.id, false);
    }
}

void endRevival(FightState&, Fighter& fighter, const Motion&) {
    fighter.isReviving = false;
}

// Whoever was interrupted on his way stands wherever he is now.
void finish(FightState& fight, Fighter& fighter, const Motion&) {
    if (fighter.stands()) {
        // Also releases the lock for everybody who isn't a boss with attackers left.
        fighter.isLocked = fighter.isBoss && fighter.attackers > 0;
        fighter.cell = cellAt(fight.stage(), fighter.place);
    }
}

// A motion needs none of the three functions. "begin" may set another length, "step" takes over
// the counting of the age, and "end" also runs for motions that are taken away by startAnew().
struct MotionRow {
    MotionKind kind;
    Action action;
    // 0 for motions that set their length themselves, or last until something else comes.
    int ticks;
    std::optional<VoiceKind> voice = {};
    void (*begin)(FightState&, Fighter&, Motion&) = nullptr;
    void (*step)(FightState&, Fighter&, Motion&) = nullptr;
    void (*end)(FightState&, Fighter&, const Motion&) = nullptr;
};

using M = MotionKind;
constexpr VoiceKind kPain = VoiceKind::Damage;

// The rows have to stand in the order of MotionKind, because rowOf() uses the kind as index.
constexpr MotionRow kMotions[] = {
    {M::Wait, Action::Waits, 0},
    {M::Tired, Action::Tired, 0},
    {M::Walk, Action::Acts, 0, {}, beginWalk, walk},
    {M::Attack, Action::Acts, 0, {}, beginAttack, attack, endAttack},
    {M::Counter, Action::Acts, 30, kPain, beginCounter, nullptr, endCounter},
    {M::Poison, Action::Acts, 30, kPain, beginPoison, nullptr, checkOwnFall},
    {M::Stagger, Action::Waits, 3},
    {M::KnockBack, Action::Acts, 26, kPain, beginKnockBack, flyBack, endKnockBack},
    {M::Paralysed, Action::Acts, 60, kPain},
    {M::Fail, Action::Acts, 60, {}, loseGauge},
    {M::Skill, Action::UsesSkill, 0, {}, beginSkill, nullptr, endSkill},
    {M::Act, Action::Acts, 0, {}, nullptr, act},
    {M::Fall, Action::Falls, 55, {}, beginFall, nullptr, endFall},
    {M::ThrownOut, Action::FliesOut, 55, {}, nullptr, nullptr, endThrownOut},
    {M::Revive, Action::Waits, 62, {}, nullptr, nullptr, endRevival},
    {M::Finish, Action::Waits, 1, {}, nullptr, nullptr, finish},
};
// Catches a missing row, but not two rows in the wrong order.
static_assert(std::size(kMotions) == static_cast<size_t>(M::Finish) + 1);

const MotionRow& rowOf(const Motion& motion) {
    return kMotions[static_cast<size_t>(motion.kind)];
}

// Waiting gives way as soon as something else is queued, but only after it has begun.
bool yields(const Motion& motion) {
    return motion.hasBegun && (motion.kind == M::Wait || motion.kind == M::Tired);
}

void begin(FightState& fight, Fighter& fighter, Motion& motion) {
    const MotionRow& row = rowOf(motion);
    motion.hasBegun = true;
    // Set before the row's own function runs, which may replace it.
    motion.length = row.ticks;
    fighter.action = row.action;
    fighter.facing = motion.facing;
    if (row.begin) {
        row.begin(fight, fighter, motion);
    }
    // Nobody cries out for a motion that has cut itself short, as when nobody strikes back.
    if (row.voice && motion.length == row.ticks) {
        fight.tell(
            {.kind = EventKind::Voice, .who = fighter.id, .value = static_cast<int>(*row.voice)});
    }
    // Told last, so that the event carries the length that the row's function may have set.
    fight.tell({.kind = EventKind::MotionBegins,
                .who = fighter.id,
                .value = static_cast<int>(motion.kind),
                .detail = motion.length});
}

void end(FightState& fight, Fighter& fighter, const Motion& motion) {
    if (rowOf(motion).end) {
        rowOf(motion).end(fight, fighter, motion);
    }
}

// The serial tells this motion from every other, even of the same kind. Only walks and attacks
// keep the facing they were given; for the rest he turns to the home side of his team.
Motion numbered(FightState& fight, const Fighter& fighter, Motion motion) {
    motion.serial = ++fight.serials;
    if (motion.kind != M::Walk && motion.kind != M::Attack) {
        motion.facing = homeFacing(fighter.team);
    }
    return motion;
}

}  // namespace

void enqueue(FightState& fight, Fighter& fighter, Motion motion) {
    fighter.motions.push_back(numbered(fight, fighter, motion));
}

void putNext(FightState& fight, Fighter& fighter, Motion motion) {
    const bool isRunning = !fighter.motions.empty() && fighter.motions.front().hasBegun;
    // A running motion keeps the front. One that hasn't begun is pushed back instead.
    const auto place = fighter.motions.begin() + (isRunning ? 1 : 0);
    // Asked before the insertion, which makes the iterator invalid.
    const bool isLast = place == fighter.motions.end();
    fighter.motions.insert(place, numbered(fight, fighter, motion));
    if (isLast) {
        enqueue(fight, fighter, {.kind = M::Wait});
    }
}

void startAnew(FightState& fight, Fighter& fighter, std::vector<Motion> motions) {
    // The new motions are numbered and in place before the old ones end, so whatever those ends do
    // already meets the new queue.
    for (Motion& motion : motions) {
        motion = numbered(fight, fighter, motion);
    }
    // The end of a motion may take these new ones away in its turn.
    for (const Motion& motion : std::exchange(fighter.motions, std::move(motions))) {
        end(fight, fighter, motion);
    }
}

void moveOn(FightState& fight, Fighter& fighter) {
    // Read before the countdown, so a value of 1 still stops him for this tick. The countdown goes
    // on even for those who are dead or out.
    const bool isStopped = fighter.stopped > 0;
    fighter.stopped -= isStopped;
    if (fighter.action == Action::Dead || fighter.action == Action::Out) {
        return;
    }
    // Erased without a call of end(), which is enough because neither Wait nor Tired has anything
    // to do there.
    if (fighter.motions.size() > 1 && yields(fighter.motions.front())) {
        fighter.motions.erase(fighter.motions.begin());
    }
    if (fighter.motions.empty()) {
        enqueue(fight, fighter, {.kind = M::Wait});
    }
    // What it does may take it away from him, so it runs as a copy.
    Motion motion = fighter.motions.front();
    // Only attacks are held up; other motions go on while he is stopped.
    if (motion.kind == M::Attack && isStopped) {
        return;
    }
    if (!motion.hasBegun) {
        // The flag is set in the queue as well as in the copy, since putNext(), startAnew() and
        // endSkill() judge by the queued motion.
        fighter.motions.front().hasBegun = true;
        begin(fight, fighter, motion);
    }
    // Begin and first step fall into the same tick, so a motion of length 1 is over in the tick in
    // which it began.
    if (rowOf(motion).step) {
        rowOf(motion).step(fight, fighter, motion);
    } else {
        ++motion.age;
    }
    // The begin or step has replaced this motion. Writing the copy back would overwrite the new
    // one, and startAnew() has already ended the old one.
    if (fighter.motions.empty() || fighter.motions.front().serial != motion.serial) {
        return;
    }
    fighter.motions.front() = motion;
    // A length of 0 never runs out. The motion leaves the queue before its end is called, so a
    // startAnew() from there can't end it twice.
    if (motion.length > 0 && motion.age >= motion.length) {
        fighter.motions.erase(fighter.motions.begin());
        end(fight, fighter, motion);
    }
}

// Leaves a skill that is still waiting in the queue alone. The end function isn't called, as it
// does nothing for a skill that has begun.
void endSkillMotion(FightState&, Fighter& fighter) {
    if (!fighter.motions.empty() && fighter.motions.front().kind == M::Skill &&
        fighter.motions.front().hasBegun) {
        fighter.motions.erase(fighter.motions.begin());
        fighter.action = Action::Waits;
    }
}

}  // namespace arenafight
