/*
 * Judges taps by where the attacker's motion frame lies among its hit frames, and tells who can
 * still tap or strike in the turn. judge gets the frames from hitFramesOf, which shifts them by
 * the level stored in the actor; timingLevelOf works out such a level from the battle's states and
 * passives. isLastTap combines tapsLeft, canTap and the toys that strike along to see whether
 * anybody is still to come.
 */
#include "battle/taps/Timing.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/States.h"
#include "battle/special/Toys.h"

namespace Quest {
namespace {

constexpr int kHardest = 3;
// Each hit is shown a frame after it comes, and before the next one.
constexpr int kShortestPause = 2;

// By how many frames the last two hits move when taps are harder; the difficult ones move more.
struct Shift {
    int lastButOne;
    int last;
};
// The Perfect window lies between these two hits, so a positive first number and a negative second
// one narrow it. Level 3 gives 2 and -1 for kind a, 1 and -1 for b, 1 and 0 for c; other kinds
// don't get harder. Negative levels widen it for every kind: -2 moves the last but one two frames
// earlier.
Shift shiftOf(int level, const std::string& difficulty) {
    if (level <= 0) {
        return {level, 0};
    }
    const char kind = difficulty.empty() ? ' ' : difficulty.back();
    if (kind < 'a' || kind > 'c') {
        return {0, 0};
    }
    return {kind == 'a' && level == kHardest ? 2 : 1, kind != 'c' && level > 1 ? -1 : 0};
}

// Each hit frame still belongs to the window that it closes. With the last three hits at 20, 26
// and 30, frame 26 is Great, 27 to 30 are Perfect and 31 is Late.
Timing judgeAttack(const HitFrames& hits, int frame) {
    if (frame > hits.fromEnd(1)) {
        return Timing::Late;
    }
    if (frame > hits.fromEnd(2)) {
        return Timing::Perfect;
    }
    if (frame > hits.fromEnd(3)) {
        return Timing::Great;
    }
    return frame > hits.start ? Timing::Good : Timing::Early;
}

// The later strikes of a rush are hit or missed.
Timing judgeRush(const HitFrames& hits, int frame, Timing hit) {
    return frame > hits.fromEnd(1) ? Timing::Late : frame > hits.fromEnd(2) ? hit : Timing::Early;
}

// Gives 0 for whoever isn't under the state, so that timingLevelOf can simply add and subtract.
int64_t levelOfState(const Battle& battle, const Actor& actor, StateKind kind) {
    return isUnder(battle.field, actor, kind) ? battle.field.status.state(kind).value : 0;
}

bool isToy(const Actor& actor) {
    return actor.uniqueAbnormalState.toyTurns > 0;
}

}  // namespace

bool isParalysed(const Actor& actor) {
    return actor.abnormalState.paralyzeTurns > 0 && actor.abnormalState.paralyzed &&
           !actor.isHungry() && !isToy(actor);
}

Timing judge(const Actor& attacker, bool isPlain) {
    // Comes before any look at the frame, so a paralysed attacker can't be timed well; both
    // results break the chain.
    if (isParalysed(attacker)) {
        return attacker.motion == Motion::Back ? Timing::Impossible : Timing::Late;
    }
    const int frame = attacker.motionFrame;
    switch (attacker.motion) {
    case Motion::Attack:
    case Motion::Cooperation:
        // The plain frames are the unshifted ones, so judging the same moment both ways shows
        // whether a level has changed the result.
        return judgeAttack(isPlain ? attacker.attackHitFrames : hitFramesOf(attacker), frame);
    case Motion::Rush1:
        return judgeAttack(isPlain ? attacker.rushHitFrames[0] : hitFramesOf(attacker), frame);
    case Motion::Rush2:
    case Motion::Rush3: return judgeRush(hitFramesOf(attacker), frame, Timing::RushPerfect);
    case Motion::Rush4: return judgeRush(hitFramesOf(attacker), frame, Timing::FinishPerfect);
    case Motion::Back: return Timing::Impossible;
    default: return Timing::Early;
    }
}

int timingLevelOf(const Battle& battle, const Actor& actor) {
    if (actor.team != Team::Allies) {
        return 0;
    }
    if (isUnder(battle.field, actor, StateKind::HardestTiming)) {
        return kHardest;
    }
    // The states and passives offset each other before the sum is limited: harder 2, easier 5 and
    // passive 1 give -2. The sum stays in 64 bits until the clamp has made it fit an int.
    const int64_t level = levelOfState(battle, actor, StateKind::TimingHarder) -
                          levelOfState(battle, actor, StateKind::TimingEasier) +
                          timingLevel(battle, actor);
    return static_cast<int>(std::clamp<int64_t>(level, -kHardest, kHardest));
}

HitFrames hitFramesOf(const Actor& attacker) {
    // Works on a copy; the actor's own frames must stay as they are, since the next call shifts
    // them afresh.
    HitFrames hits = attacker.attackHitFrames;
    switch (attacker.motion) {
    case Motion::Rush1: hits = attacker.rushHitFrames[0]; break;
    // Nothing makes these harder to time.
    case Motion::Rush2:
    case Motion::Rush3: return attacker.rushHitFrames[1];
    case Motion::Rush4: return attacker.rushHitFrames[2];
    default: break;
    }
    const int level = std::clamp(attacker.hitFrameChangeLevel, -kHardest, kHardest);
    // With fewer than two hits there is no last but one to move.
    if (attacker.team != Team::Allies || level == 0 || hits.count() < 2) {
        return hits;
    }
    const Shift shift = shiftOf(level, attacker.parameter.tapDifficulty);
    // Kind a at level 3 turns 10 20 24 into 10 21 23: the last moves to 23, and the one before it
    // would reach 22 but has to stay two frames ahead. At level -3, 10 14 24 first becomes 10 11
    // 24, and the loop then lifts 11 to 12.
    auto last = hits.frames.end() - 1;
    *last += shift.last;
    *(last - 1) = std::min(*(last - 1) + shift.lastButOne, *last - kShortestPause);
    // The moved hit never passes the one before it.
    for (auto hit = hits.frames.begin() + 1; hit != hits.frames.end(); ++hit) {
        *hit = std::max(*hit, *(hit - 1) + kShortestPause);
    }
    return hits;
}

bool canTap(const Battle& battle, const Actor& ally) {
    // The end of the taps closes only a combined field, and only to taps: canStrike doesn't ask
    // for it.
    return !(battle.taps.areOver && battle.field.isCombined()) && canStrike(battle, ally);
}

bool canStrike(const Battle& battle, const Actor& ally) {
    // Somebody with a single jump turn left can strike again.
    if (!ally.isOnField() || ally.isHungry() || ally.uniqueAbnormalState.jumpTurns > 1 ||
        ally.status.sitsOut) {
        return false;
    }
    // Decided before isHeld is asked: a toy's own hold doesn't matter, only whether its carrier
    // can strike. Without a carrier it stays out.
    if (isToy(ally)) {
        // It strikes along with whoever carries it.
        const Actor* const carrier = battle.field.allies.at(ally.uniqueParameter.toyOwner);
        return carrier && !isCarriedBy(battle, ally, ally) && canStrike(battle, *carrier);
    }
    return !ally.isHeld();
}

int tapsLeft(const Battle& battle) {
    const AbnormalState& limit = battle.field.status.state(StateKind::TapLimit);
    // Nobody taps toys, nor who is hungry.
    const int taps = battle.field.allies.count([](const Actor& ally) {
        return ally.status.tapOrder >= 0 && !isToy(ally) && !ally.isHungry();
    });
    // A limit of 3 with 2 taps made leaves 1. More taps than the limit give 0, because a negative
    // number would read as no limit.
    return limit.isInForce() ? std::max(0, limit.count - taps) : -1;
}

bool isLastTap(const Battle& battle) {
    // No limit gives -1, not 0, so then everybody who can still tap is waited for. Once a limit is
    // used up, only those who strike along are.
    const bool isLimitReached = tapsLeft(battle) == 0;
    return battle.field.allies.all([&battle, isLimitReached](const Actor& ally) {
        // Toys still follow whoever carries them.
        const bool isLeft = isLimitReached ? strikesAlong(battle, ally) : canTap(battle, ally);
        return ally.status.tapOrder >= 0 || !isLeft;
    });
}

}  // namespace Quest
