#include "battle/flow/TapRequests.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/AttackQueue.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/rules/Missions.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"
#include "battle/skills/SkillEngine.h"
#include "battle/taps/Timing.h"
#include "framework/core/Log.h"

namespace Quest {
namespace {

constexpr int kLockTicks = 5;

struct Verdict {
    Timing timing;
    const char* sound;
    const char* lastSound;
    int Progress::*counter;
    // What it adds to the chain.
    float chain;
};
constexpr const char* kPerfect = "se_quest_tap_perfect.ogg";
constexpr const char* kLastPerfect = "se_quest_lasttap_perfect.ogg";
constexpr Verdict kVerdicts[] = {
    {Timing::Good, "se_quest_tap_good.ogg", "se_quest_lasttap_good.ogg", &Progress::goodTaps, 0},
    {Timing::Great, "se_quest_tap_great.ogg", "se_quest_lasttap_great.ogg", &Progress::greatTaps,
     0.1f},
    {Timing::Perfect, kPerfect, kLastPerfect, &Progress::perfectTaps, 0.3f},
    {Timing::HungryPerfect, kPerfect, kLastPerfect, nullptr, 0},
    {Timing::ToyPerfect, kPerfect, kLastPerfect, nullptr, 0.3f},
    {Timing::RushPerfect, kPerfect, kLastPerfect, nullptr, 0},
};
constexpr Verdict kMiss{Timing::None, "se_quest_tap_bad.ogg", "se_quest_tap_bad.ogg", nullptr, 0};

const Verdict& verdictOn(Timing timing) {
    const auto* found =
        std::find_if(std::begin(kVerdicts), std::end(kVerdicts),
                     [timing](const Verdict& verdict) { return verdict.timing == timing; });
    return found == std::end(kVerdicts) ? kMiss : *found;
}

bool isParalysed(const Actor& actor) {
    return actor.abnormalState.paralyzeTurns > 0 && actor.abnormalState.paralyzed;
}

// Attacks on meat heal more the longer they follow each other, but a perfect tap begins anew.
void countMeat(TapTurn& taps, const Actor& tapped, Timing timing) {
    const bool hasMeat =
        tapped.status.chanceSlot == Slot::Meat && tapped.abnormalState.slotDisabledTurns <= 0;
    const bool goesOn = timing != Timing::Impossible && timing != Timing::Late &&
                        timing != Timing::Perfect && !tapped.isHungry();
    taps.meatStreak = !hasMeat ? 0 : goesOn ? taps.meatStreak + 1 : 1;
}

}  // namespace

bool TapRequests::takeLock() {
    int& lock = m_run.battle->taps.inputLockTicks;
    return lock == 0 && (lock = kLockTicks);
}

bool TapRequests::attack(Actor& actor, Actor* target) {
    Battle& battle = *m_run.battle;
    TapTurn& taps = battle.taps;
    CharacterScElm* character = m_run.elements->character(actor);
    if (!takeLock() || !character) {
        return false;
    }
    if (taps.attackCount == 0) {
        beginTurn(actor);
    }
    if (!target) {
        target = taps.targetActor.get();
    }
    taps.alliesAttacks.push_back({&actor, target});
    actor.status.tapOrder = taps.attackCount++;
    taps.lastAttacker = &actor;

    Actor* attacking = taps.currentAttacker.get();
    const Timing timing = judgeTap(attacking);
    taps.latestTapTiming = timing;
    TeamStatus& party = battle.field.status;
    party.lastTurnChainTimings.push_back(timing);
    party.lastTurnFullChainTimings.push_back(timing);
    countMeat(taps, actor, timing);
    Outcome outcome;
    slotTapped(battle, actor, outcome);
    m_run.logic->show(outcome);
    if (attacking) {
        attacking->lastTapTiming = timing;
    }
    book(timing, false);
    if (actor.status.tapOrder > 0) {
        moveChain(actor, timing);
    }
    for (size_t i = 0; i + 1 < taps.alliesAttacks.size(); ++i) {
        if (Actor* earlier = taps.alliesAttacks[i].attacker.get(); earlier->isStanding()) {
            earlier->status.attackRequested = true;
        }
    }

    const bool mustWait =
        timing == Timing::None || timing == Timing::Early || (attacking && isParalysed(*attacking));
    actor.status.waitMark = mustWait ? static_cast<int>(taps.alliesAttacks.size()) : -1;
    actor.status.attackRequested = false;
    taps.attackOrder.push_back(&actor);
    const Tap tap{&actor,
                  target,
                  timing,
                  taps.chainCount,
                  chainValue(battle, taps.chainFactor),
                  taps.tapResults,
                  taps.tapAttributes,
                  taps.meatStreak};
    character->order(orders::Attack{orders::AttackKind::Plain, tap});
    return true;
}

void TapRequests::beginTurn(const Actor& tapped) {
    Battle& battle = *m_run.battle;
    TurnMarks& marks = battle.marks;
    marks.firstAttackRequested = true;
    marks.hasAttackedForTurnCountdown = true;
    marks.turnActionTaken = true;
    TeamStatus& party = battle.field.status;
    party.healedBeforeAttack = std::exchange(party.healedSinceAttack, 0);
    if (!tapped.isHungry()) {
        party.lastTurnDamage = party.lastTurnOverkill = 0;
        party.keepsLastTurnDamage = false;
    }
    // Whoever leaves the game now goes on with the enemies' turn.
    saveBattle(m_run);
}

Timing TapRequests::judgeTap(const Actor* attacking) const {
    if (!attacking) {
        return Timing::None;
    }
    if (attacking->isHungry()) {
        return Timing::HungryPerfect;
    }
    return attacking->uniqueAbnormalState.toyTurns > 0 ? Timing::ToyPerfect : judge(*attacking);
}

void TapRequests::book(Timing timing, bool isLast) {
    Progress& progress = m_run.battle->progress;
    const Verdict& verdict = verdictOn(timing);
    countMissionTap(*m_run.battle, timing);
    ++progress.taps;
    if (verdict.counter) {
        ++(progress.*verdict.counter);
    }
    const bool isFirst = m_run.battle->taps.alliesAttacks.size() == 1;
    playBattleSE(isLast ? verdict.lastSound : isFirst ? "se_quest_tap_good.ogg" : verdict.sound);
}

void TapRequests::moveChain(Actor& tapped, Timing timing) {
    TapTurn& taps = m_run.battle->taps;
    if (breaksChain(timing)) {
        taps.chainCount = 0;
        taps.latestTapTiming = Timing::None;
        taps.attackCounter = 0;
        m_run.battle->field.status.lastTurnChainTimings.clear();
    } else {
        ++taps.chainCount;
        m_run.elements->shakeScreen(ScreenShake::Tap);
    }
    taps.tapResults.push_back(timing);
    taps.tapAttributes.push_back(tapped.parameter.attribute);
    const float step = verdictOn(taps.latestTapTiming).chain;
    if (step > 0) {
        taps.chainFactor += step * chainRate(*m_run.battle);
    } else if (taps.latestTapTiming != Timing::Good) {
        taps.chainFactor = 1;
    }
    taps.shownChainValue = taps.chainFactor;
}

bool TapRequests::lastTap(Actor& attacker, Actor* target) {
    if (!takeLock()) {
        return false;
    }
    TapTurn& taps = m_run.battle->taps;
    const Timing timing = judge(attacker);
    taps.latestTapTiming = timing;
    taps.tapResults.push_back(timing);
    attacker.lastTapTiming = timing;
    book(timing, true);
    if (timing != Timing::Impossible && timing != Timing::Late) {
        m_run.elements->shakeScreen(ScreenShake::FinalTap);
    }
    cutAttacksShort(*m_run.battle);
    taps.isFinalTapMade = true;
    return true;
}

bool TapRequests::skill(Actor& actor) {
    Battle& battle = *m_run.battle;
    if (!SkillEngine(battle).canUse(actor) || !takeLock()) {
        return false;
    }
    noteBuffLimit(battle);
    battle.memory.lastDeadActors.clear();
    actor.parameter.wasCaptainAtSkill = actor.parameter.isLeader;
    playSkill(m_run, actor, SkillKind::Skill);
    return true;
}

bool TapRequests::versusSkill(Actor& actor) {
    notBuilt("versus skills in battle");
    return false;
}

bool TapRequests::specialAction(Actor& actor) {
    if (actor.hasVersusSkill) {
        return versusSkill(actor);
    }
    if (actor.hasExceedSkill() || actor.hasChangeAction || actor.hasCoopAction) {
        notBuilt("what characters do besides their skills");
    }
    return false;
}

bool TapRequests::rush(Actor& actor) {
    notBuilt("rushes in battle");
    return false;
}

}  // namespace Quest
