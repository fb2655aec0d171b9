#include "battle/taps/TapAttack.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Meanwhile.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/SlotSkills.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/Defence.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/SlotUses.h"
#include "battle/special/Cooperations.h"
#include "battle/special/Hunger.h"
#include "battle/special/Rush.h"
#include "battle/special/SpecialActions.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Chain.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// Attacks on meat heal more the longer they follow each other, but a perfect tap begins anew where
// no skill lets it eat.
void countMeat(Battle& battle, const Actor& tapped, Timing timing) {
    TapTurn& taps = battle.taps;
    const bool hasMeat = slotOn(tapped) == Slot::Meat;
    const bool goesOn = timing != Timing::Impossible && timing != Timing::Late &&
                        (timing != Timing::Perfect || keepsMeal(battle, tapped, Slot::Meat)) &&
                        !tapped.isHungry() && tapped.uniqueAbnormalState.toyTurns <= 0;
    taps.meatStreak = !hasMeat ? 0 : goesOn ? taps.meatStreak + 1 : 1;
}

int Progress::*counterOf(Timing timing) {
    switch (timing) {
    case Timing::Good: return &Progress::goodTaps;
    case Timing::Great: return &Progress::greatTaps;
    case Timing::Perfect: return &Progress::perfectTaps;
    default: return nullptr;
    }
}

// Who is paralysed may fail in this turn.
void drawParalysis(Battle& battle, Actor& tapped) {
    CharacterAbnormalState& own = tapped.abnormalState;
    if (own.paralyzeTurns > 0) {
        own.paralyzed = battle.random.happens(static_cast<double>(own.paralyzeChance));
    }
}

// A paralysed ally uses the turn's rush up, too, though he doesn't strike.
bool canRush(const Battle& battle, const Actor& tapped) {
    return tapped.status.canDemonstrateRushAttack && !usedRushInTurn(battle) &&
           isRushOrder(tapped, tapped.status.tapOrder + 1) && canPayRush(battle, tapped);
}

// His tap completes the blow that his skill lets all strike together.
bool joinsAllBySkill(const Battle& battle, const Actor& tapped) {
    const AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    return state.isInForce() && !battle.taps.hasJoinedBySkill &&
           state.casterIndex == tapped.originalSlotIndex;
}

// Also marks what the ally's attack will do besides: a rush, or his skill for the last tap.
orders::Attack planAttack(Battle& battle, Actor& tapped, const Tap& tap) {
    orders::Attack attack{.tap = tap};
    linkTap(battle, tap.timing);
    if (canRush(battle, tapped) && !joinsAllBySkill(battle, tapped)) {
        planRush(battle, tapped);
        attack.kind = orders::AttackKind::Rush;
        return attack;
    }
    if (const std::optional<Joined> joined = completedBy(battle)) {
        strengthenJoined(battle, *joined);
        attack.kind = joined->isBySkill ? orders::AttackKind::SkillCooperation
                      : joined->owner   ? orders::AttackKind::SuperCooperation
                                        : orders::AttackKind::Cooperation;
        attack.cooperation = joined->cooperation;
        attack.member = joined->owner;
        attack.partners.assign(joined->members.begin(), joined->members.end());
    }
    // The hungry strike behind the one whom the player has tapped last.
    const bool mayBeLast =
        !tapped.isHungry() && (attack.kind == orders::AttackKind::Plain ||
                               attack.kind == orders::AttackKind::SuperCooperation);
    if (mayBeLast && tapped.status.canDemonstrateLastTapSkill && isLastTap(battle)) {
        tapped.status.lastTapPlanned = tapped.status.lastTapUsed = true;
        if (attack.kind == orders::AttackKind::Plain) {
            attack.kind = orders::AttackKind::LastTap;
        }
    }
    return attack;
}

// The later strikes of a rush were called for by taps that count little.
bool isLaterRush(const Actor* attacking) {
    return attacking && attacking->motion >= Motion::Rush2 && attacking->motion <= Motion::Rush4;
}

// Measures a tap by the running attack; all who answer it do.
JudgedTap judgeTap(Battle& battle, Actor* tapped, Actor* attacking, Actor* target, bool isMade,
                   Outcome& outcome) {
    JudgedTap tap{.attacker = attacking, .target = target, .isLast = !tapped, .isMade = isMade};
    if (attacking) {
        // Toys strike at the best moment of whoever carries them.
        const bool isToys = attacking->uniqueAbnormalState.toyTurns > 0 ||
                            (tapped && hasToys(battle, *attacking) && !isParalysed(*attacking));
        const Timing moment = judge(*attacking);
        tap.timing = attacking->isHungry() ? Timing::HungryPerfect
                     : isToys              ? Timing::ToyPerfect
                                           : moment;
        const Timing plain = judge(*attacking, true);
        tap.wasLowered =
            plain == Timing::Perfect && (tap.timing == Timing::Great || tap.timing == Timing::Late);
        tap.wasRaised = plain == Timing::Great && tap.timing == Timing::Perfect;
        // Whoever strikes may have turned to another target.
        tap.target = attacking->target ? attacking->target.get() : target;
        attacking->lastStopTiming = tap.timing;
        attacking->wasStoppedEarly = moment < Timing::Perfect;
        // On his way home he has struck as hard as he could.
        const bool hasStruck =
            attacking->motion == Motion::Back || attacking->motion == Motion::Finish;
        if (!hasStruck && attacking->motion != Motion::Rush2 &&
            attacking->motion != Motion::Rush3) {
            attacking->lastTapTiming = tap.timing;
        }
    }
    if (tapped && !isLaterRush(attacking)) {
        tapped->lastTapTiming = tap.timing;
    }
    tap.chainCount = battle.taps.chainCount;
    battle.taps.latestTapTiming = tap.timing;

    const auto barrierOf = [&tap] {
        return tap.target ? tap.target->abnormalState.barrier.count : 0;
    };
    const int64_t barrier = barrierOf();
    if (tap.wasRaised || tap.wasLowered) {
        noteTimingLevel(battle, tap.wasLowered, outcome);
    }
    // Nobody answers how the later strikes of a rush were timed; the tapped slot counts all the
    // same.
    const bool isTimed = !isLaterRush(attacking);
    if (isTimed) {
        noteTiming(battle, tap.timing, outcome);
    }
    answerTap(battle, tapped, isTimed ? attacking : nullptr, tap.timing, outcome);
    tap.hasBrokenBarrier = barrierOf() < barrier;
    if (attacking) {
        attacking->lastTapBrokeBarrier = tap.hasBrokenBarrier;
    }
    if (int Progress::*const counter = counterOf(tap.timing); counter && isMade) {
        ++(battle.progress.*counter);
    }
    return tap;
}

// Whether the running attack is about to fell the target anyway.
bool isOverkill(Battle& battle, const JudgedTap& tap, Actor& target) {
    if (!tap.attacker || breaksChain(tap.timing) || tap.timing == Timing::None) {
        return false;
    }
    Actor& attacker = *battle.taps.currentAttacker.get();
    const int count = hitFramesOf(attacker).count();
    const Barrier& barrier = target.abnormalState.barrier;
    const bool isBarred = barrier.isUp() && !hitsPassBarrier(battle, target, attacker);
    const bool isWorn = isBarred && barrier.kind == Barrier::Kind::Durability;
    if ((isBarred && !isWorn) || target.abnormalState.gutsTurns > 0 || count == 0) {
        return false;
    }
    const Tap running{&attacker, &target, tap.timing, tap.chainCount, shownChain(battle)};
    const Hit hit{.attacker = attacker,
                  .target = target,
                  .tap = running,
                  .index = std::max(0, static_cast<int>(attacker.status.attackHitIndex) - 1),
                  .count = count};
    // Only a question: nothing of it is shown, and the turn's last blow is still to come.
    Outcome unseen;
    const Meanwhile isCutShort(attacker.status.attackRequested, true);
    const int64_t damage = feltBy(battle, target, attacker, damageOf(battle, hit, unseen));
    return afterParry(battle, target, attacker, damage) - (isWorn ? barrier.count : 0) >=
           target.parameter.health;
}

// Who was tapped before comes to an end, and lets go of whom he has drawn to himself.
void endEarlierAttacks(Battle& battle, Outcome& outcome) {
    cutAttacksShort(battle);
    battle.field.enemies.each([&outcome](Actor& enemy) {
        if (enemy.status.pulled) {
            outcome.entries.push_back(Order{&enemy, orders::LetGo{}});
        }
    });
}

// The fortress steps back for the first of its crew who strikes.
void makeRoom(Battle& battle, const Actor& tapped, Outcome& outcome) {
    Actor* const fortress = battle.field.fortressActor();
    const auto isOfCrew = [fortress](const QueuedAttack& attack) {
        return attack.attacker.get() != fortress;
    };
    if (fortress && &tapped != fortress &&
        std::ranges::count_if(battle.taps.alliesAttacks, isOfCrew) == 1) {
        outcome.entries.push_back(Order{fortress, orders::FortressMove{.isBack = true}});
    }
}

}  // namespace

JudgedTap tapAlly(Battle& battle, Actor& ally, Actor* target, Outcome& outcome) {
    TapTurn& taps = battle.taps;
    if (!target && ally.isHungry()) {
        target = hungryTarget(battle);
    }
    if (!target) {
        target = taps.targetActor.get();
    }
    const engine::Ref<Actor> previous = taps.lastAttacker.get();
    taps.alliesAttacks.push_back({&ally, target});
    ally.status.tapOrder = taps.attackCount++;
    taps.lastAttacker = &ally;
    slotTapped(battle, ally, outcome);
    drawParalysis(battle, ally);

    Actor* const attacking = taps.currentAttacker.get();
    JudgedTap tap = judgeTap(battle, &ally, attacking, target, true, outcome);
    const bool fellsAnyway = target && isOverkill(battle, tap, *target);
    countMeat(battle, ally, tap.timing);
    const bool isAfterRush = isLaterRush(attacking);
    if (ally.status.tapOrder > 0) {
        if (!isAfterRush) {
            taps.tapResults.push_back(tap.timing);
        }
        taps.tapAttributes.push_back(attacking ? attacking->attributeInForce()
                                               : ally.attributeInForce());
        tap.hasRaisedChain =
            moveChain(battle, previous, tap.timing,
                      isAfterRush ? ChainTap::AfterRush : ChainTap::OfAttack, outcome);
    }
    endEarlierAttacks(battle, outcome);

    ally.status.attackRequested = false;
    taps.attackOrder.push_back(&ally);
    taps.alliesAttacks.back().timing =
        isAfterRush ? battle.evaluators.rushRun.firstTiming : tap.timing;
    orders::Attack attack =
        planAttack(battle, ally,
                   {&ally, target, tap.timing, taps.chainCount, shownChain(battle), taps.tapResults,
                    taps.tapAttributes, taps.meatStreak, fellsAnyway});
    taps.alliesAttacks.back().isOfQuest = attack.kind == orders::AttackKind::Cooperation;
    // A cut-in would cover the blows of those before him, and what it lets act counts them.
    const bool isLastTap = ally.status.lastTapPlanned;
    const bool hasCutIn = isLastTap || attack.kind == orders::AttackKind::Rush ||
                          attack.kind == orders::AttackKind::SuperCooperation ||
                          attack.kind == orders::AttackKind::SkillCooperation;
    const bool mustWait = tap.timing == Timing::None || tap.timing == Timing::Early ||
                          (attacking && isParalysed(*attacking)) || hasCutIn;
    ally.status.waitMark = mustWait ? static_cast<int>(taps.alliesAttacks.size()) : -1;
    attack.tap.isOverkill &= !isLastTap && attack.partners.empty();
    attack.tap.slot = slotOn(ally);
    outcome.entries.push_back(Order{&ally, std::move(attack)});
    makeRoom(battle, ally, outcome);
    return tap;
}

JudgedTap tapLast(Battle& battle, Actor& attacker, Actor* target, Outcome& outcome) {
    const JudgedTap tap = judgeTap(battle, nullptr, &attacker, target, true, outcome);
    if (!isLaterRush(&attacker)) {
        battle.taps.tapResults.push_back(tap.timing);
    }
    cutAttacksShort(battle);
    battle.taps.isFinalTapMade = true;
    return tap;
}

JudgedTap tapRush(Battle& battle, Actor& rushing, bool isMade, Outcome& outcome) {
    RushRun& rush = battle.evaluators.rushRun;
    const bool isFirst = rushing.motion == Motion::Rush1;
    JudgedTap tap = judgeTap(battle, nullptr, &rushing, rushing.target.get(), isMade, outcome);
    tap.isOfRush = true;
    if (isFirst) {
        rush.firstTiming = tap.timing;
        battle.taps.tapResults.push_back(tap.timing);
    }
    tap.hasRaisedChain =
        moveChain(battle, battle.taps.lastAttacker.get(), tap.timing,
                  isFirst ? ChainTap::OfFirstRush : ChainTap::OfLaterRush, outcome);
    cutAttacksShort(battle);
    rush.timing = tap.timing;
    return tap;
}

}  // namespace Quest
