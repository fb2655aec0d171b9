#include "battle/rules/Turns.h"

#include <algorithm>
#include <optional>
#include <span>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/PersistRandoms.h"
#include "battle/actors/SkillCharge.h"
#include "battle/data/Meanwhile.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/Guts.h"
#include "battle/passives/HealthAnswers.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/passives/Protection.h"
#include "battle/passives/StateSkills.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/Forms.h"
#include "battle/rules/LastingHarm.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/Territories.h"
#include "battle/rules/Tiredness.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/Cooperations.h"
#include "battle/special/ExceedForms.h"
#include "battle/special/Fortress.h"
#include "battle/special/Hunger.h"
#include "battle/special/Readiness.h"
#include "battle/special/SentEffects.h"
#include "battle/special/SpecialSkills.h"
#include "battle/special/VersusGauge.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// In this order; a skill that waits for its captain's bind sees the own binds gone.
constexpr Counter kAllyCounters[]{
    Counter::Bind,         Counter::LeaderSkillBind, Counter::MemberSkillBind,
    Counter::SkillBind,    Counter::Silence,         Counter::Paralysis,
    Counter::DisabledSlot, Counter::KeptSlot,        Counter::Blow};
constexpr Counter kEnemyCounters[]{Counter::Guts,           Counter::Barrier,
                                   Counter::EnemyParalysis, Counter::CharmLock,
                                   Counter::DeadlyPoison,   Counter::BountyHead};
// What a party that was paid for is freed from.
constexpr Counter kPaidCounters[]{
    Counter::Bind,           Counter::LeaderSkillBind, Counter::MemberSkillBind, Counter::SkillBind,
    Counter::SkillTurnFixed, Counter::Paralysis,       Counter::Silence,         Counter::Blow,
    Counter::DisabledSlot,   Counter::LockedSlot,      Counter::KeptSlot};

// A kept slot waits for who is away. What enemies have of their own skills waits while the party's
// turn goes on.
bool isHalted(const Battle& battle, const Actor& actor, Counter counter) {
    return (counter == Counter::KeptSlot && actor.isBlownAway()) ||
           (counter == Counter::Blow && actor.isBlownForGood()) ||
           ((counter == Counter::Guts || counter == Counter::Barrier) &&
            battle.marks.turnActionTaken);
}

void countDown(Battle& battle, Team team, std::span<const Counter> counters, Outcome& outcome) {
    for (const Counter counter : counters) {
        battle.field.party(team).each([&](Actor& actor) {
            if (!isHalted(battle, actor, counter)) {
                relieve(battle, actor, counter, 1, outcome);
            }
        });
    }
}

void chargeSkills(Battle& battle, Outcome& outcome) {
    const Actor* firstReady = nullptr;
    battle.field.allies.each([&](Actor& ally) {
        if (ally.isBlownAway() || ally.abnormalState.skillTurnFixedTurns > 0 || !ally.hasSkill) {
            return;
        }
        const bool wasReady = ally.skill.remainingTurns <= 0;
        ally.abnormalState.stockedCount += wasReady;
        const int step = chargeStep(battle, ally, outcome);
        chargeSkill(ally.skill, step);
        if (step > 1) {
            outcome.entries.emplace_back(Cue{CueKind::TurnCounterDown, &ally});
        }
        if (!wasReady && !firstReady && ally.skill.remainingTurns <= 0) {
            firstReady = &ally;
            outcome.entries.emplace_back(Cue{CueKind::SkillReady, &ally});
        }
    });
    addToStock(battle, Stock::Charges, 1);
    TeamStatus& party = battle.field.status;
    if (party.hasShipSkill && party.shipTurnsLeft > 0) {
        --party.shipTurnsLeft;
    }
}

// Nobody asks any more for what the round was like, whatever has ended it. Only a party that fell
// before its attacks and was raised still knows whose skills have begun in this turn.
void endRound(Battle& battle, bool isTurnOver = true) {
    battle.marks.firstAttackRequested = battle.marks.hasAttackedForTurnCountdown = false;
    part<TeamRound>(battle.field.status) = {};
    battle.memory.strikers.clear();
    if (isTurnOver) {
        battle.field.allies.each([](Actor& ally) { ally.skill.skillStarted = false; });
    }
}

// Captains go by a skill that has begun by itself until the next slots are drawn.
void forgetOwnAccord(Battle& battle) {
    battle.field.allies.each([](Actor& ally) { ally.status.usedSkillByAutoActivate = false; });
}

// What charges or counts with each of the party's turns.
void passCrew(Battle& battle, Outcome& outcome) {
    battle.marks.firstAttackRequested = false;
    chargeSkills(battle, outcome);
    passCaptainsTurns(battle, outcome);
    movePersistRandoms(battle);
}

// All who have changed or do something of their own. Toys come last: whoever still was one in this
// turn doesn't get hungry by it.
void passForms(Battle& battle, Outcome& outcome) {
    countDownForms(battle, outcome);
    countDownSentEffects(battle);
    countDownCaptainActions(battle, outcome);
    countDownToys(battle, outcome);
}

// The turn's point for versus gauges, and for captains who count turns. Whoever was bound or away
// until now gains it, too.
void passGauges(Battle& battle, Outcome& outcome) {
    if (!battle.marks.turnActionTaken) {
        fillVersusGauges(battle, VersusEvent::TurnPassed);
    }
    drainVersusGauges(battle, outcome);
    // What comes before the first turn counts as none.
    if (battle.progress.battleTurns > 0) {
        countTowardsKills(battle, "turn_stock");
    }
}

// A barrier that lasts has its whole strength again in each turn.
void restoreBarriers(Battle& battle, Outcome& outcome) {
    if (battle.marks.turnActionTaken) {
        return;
    }
    battle.field.enemies.each([&outcome](Actor& enemy) {
        Barrier& barrier = enemy.abnormalState.barrier;
        if (barrier.turns > 0 && barrier.count < barrier.startCount) {
            barrier.count = barrier.startCount;
            outcome.entries.push_back(Cue{CueKind::BarrierRestored, &enemy});
        }
    });
}

// All that lies on a side or on its ground.
void countDownAll(Battle& battle, Outcome& outcome) {
    countDownStates(battle, outcome);
    countDownTerritories(battle.field, battle.marks.firstAttackRequested);
    countDown(battle, Team::Enemies, kEnemyCounters, outcome);
}

// Of what skills have saved up only the turns for which a charged one has waited outlive a paid
// revival.
void beginSkillsAnew(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        forgetSavings(ally);
        ally.abnormalState.fainted = false;
        ally.abnormalState.faintFactor = 1;
        ally.uniqueAbnormalState.changeSkillSwitch = 0;
        Skill& skill = ally.skill;
        skill.usedSkillCount = skill.usedSkillCountLimit = skill.usedAllySkillCount = 0;
        skill.slotStock.assign(Party::PLACES, -1);
    });
}

// An enemy that is about to strike begins its count again. A charmed one doesn't strike anyway.
void holdEnemiesBack(Battle& battle) {
    battle.field.enemies.each([](Actor& enemy) {
        const auto& states = enemy.abnormalState;
        if (enemy.enemyAI.attackTurns == 0 && (states.amoramTurns < 1 || states.preemptiveFlag)) {
            enemy.enemyAI.attackTurns = enemy.enemyAI.attackInterval;
        }
    });
}

// The party's attacks are over, and with them what special actions have done.
void endSpecials(Battle& battle, Outcome& outcome) {
    landJumps(battle, outcome);
    bringFortressForward(battle, outcome);
    forgetSpecials(battle);
}

void raiseParty(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    holdEnemiesBack(battle);
    party.foldBombItems.clear();
    party.wasDamaged = party.wasAngered = party.shortenSkillTurnByTakenDamage = false;
    // A limit of skills counts anew, also where the same turn goes on.
    party.turnSkillUses = 0;
    battle.memory.hasLostAttacks = false;
    battle.memory.souls = 0;
    // What the round was like holds neither for the new slots nor for what forms leave behind.
    forgetOwnAccord(battle);
    party.noAdvantages = false;
    party.teamHpBefore = party.teamHp;
    // Nothing that hinders healing holds here.
    party.teamHp = party.totalMaxHp;
    party.hpExtra = 0;
    outcome.entries.emplace_back(Cure{nullptr, party.totalMaxHp});
    forgetTurn(battle);
}

// Where two play, both phones open the wave, each with another crew. What an enemy begins with has
// chances of its own there, so that the same helpers come to both.
void useOpeningSkill(Battle& battle, Actor& enemy, Outcome& outcome) {
    std::optional<Meanwhile<BattleRandom>> own;
    if (battle.isCoop()) {
        const uint64_t room = battle.quest.multiBattleData.userCoopRoomId;
        const int place = battle.progress.wave * Party::PLACES + enemy.originalSlotIndex;
        own.emplace(battle.random, BattleRandom(static_cast<uint32_t>(room * 100 + place)));
    }
    SkillEngine(battle).useInitialSkill(enemy, outcome);
}

}  // namespace

void forgetTurn(Battle& battle) {
    addTurnUp(battle);
    forgetTurnUses(battle);
    freeProtection(battle);
    battle.taps.startAnew();
    part<TeamAttacks>(battle.field.status) = {};
    battle.field.status.settleHealth();
    for (const Team team : {Team::Allies, Team::Enemies}) {
        battle.field.party(team).each([](Actor& actor) {
            part<CharacterAttacks>(actor.status) = {};
            // Who has protected the party by keeping still is asked in the enemies' turn, too.
            actor.status.hasAttacked &= actor.team == Team::Allies;
            actor.lastTapTiming = actor.lastStopTiming = Timing::None;
            actor.target = nullptr;
            actor.turnDamageTaken = 0;
        });
    }
}

void passStates(Battle& battle, Outcome& outcome) {
    countDownAll(battle, outcome);
    restoreBarriers(battle, outcome);
}

void beginBattle(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const SkillData& ship = battle.quest.shipAbility;
    party.hasShipSkill = !ship.isEmpty;
    party.shipChargeTurns = party.shipTurnsLeft = std::max(0, ship.interval);
    Deck& deck = battle.quest.allyDeck;
    deck.firstCharacters.clear();
    for (const CharacterRecord& member : deck.members) {
        deck.firstCharacters.push_back(member.characterId);
    }
    deck.cost = totalCost(battle.field, true);
    deck.ownCost = totalCost(battle.field, false);
    shufflePersistRandoms(battle);
    setUpPassives(battle);
    beginWithBonuses(battle, outcome);
    battle.progress.mapEffectTurns.assign(battle.quest.mapEffect.turn.effects.size(), 0);
    battle.field.allies.each([&battle](Actor& ally) { fillUp(battle, ally); });
}

void beginWave(Battle& battle, Outcome& outcome, bool followsPartner) {
    // States in their last turn still work.
    drawSlots(battle, outcome);
    if (battle.progress.wave > 0 && !followsPartner) {
        passStates(battle, outcome);
        countDownWaveStates(battle, outcome);
        passGauges(battle, outcome);
    }
    clearEnemyStates(battle);
    restartMapEffects(battle);
    battle.field.status.mapAfterAttackUsed = false;
    forgetTurn(battle);
    forgetOwnAccord(battle);
    battle.memory.beginWave();
    // Listed first: whom one of them calls has begun with his skill already.
    std::vector<engine::Ref<Actor>> enemies;
    battle.field.enemies.each([&enemies](Actor& enemy) { enemies.emplace_back(&enemy); });
    for (const engine::Ref<Actor>& enemy : enemies) {
        useOpeningSkill(battle, *enemy, outcome);
    }
    endBrokenFortress(battle, outcome);
}

void openTurn(Battle& battle, Outcome& outcome) {
    // What a wave's enemies have taken as they came counts from here on: guts hold against their
    // first strikes by the health from before it.
    battle.field.status.settleHealth();
    payForPower(battle, outcome);
    weighOccasions(battle);
}

void beginTurn(Battle& battle, Outcome& outcome) {
    // Captains still go by what the last turn was like.
    answerHealth(battle, HealthCheck::AtTurn, outcome);
    TeamStatus& party = battle.field.status;
    party.healedLastTurn = std::exchange(party.healedThisTurn, 0);
    party.wasAngered = std::exchange(party.wasDamaged, false);
    // A kill that has won a wave counts for the next one's first turn.
    party.killTurnCount = std::exchange(party.killedThisTurn, false) ? party.killTurnCount + 1 : 0;
    party.lastTurnDamageRecorded = false;
    part<TeamTurn>(party) = {};
    battle.memory.healthGuard = 0;
    battle.memory.haveJumpsPassed = false;
    battle.marks.hasAttackedForTurnCountdown = false;
    applyLaterEffects(battle, outcome);
    endOccasions(battle);
    chargeByDamage(battle, outcome);
    rebootSkills(battle, outcome);
    settleGauges(battle);
    delayEnemies(battle, outcome);
    useStoredTaps(battle, outcome);
    noteKillTurns(battle, outcome);
    allowJumps(battle);
    if (battle.progress.battleTurns > 1) {
        countHealthTurns(battle, true);
    }
    battle.field.allies.each([](Actor& ally) {
        ally.uniqueParameter.changeActionUsed = false;
        ally.uniqueParameter.renkoAddedThisTurn = 0;
    });
    if (party.wasAngered) {
        fillVersusGauges(battle, VersusEvent::PartyHurt);
    }
    // Until now the last turn's attacks and skills have counted, and a skill could charge again.
    battle.field.allies.each([](Actor& ally) { part<CharacterTurn>(ally.status) = {}; });
    refreshReadiness(battle, outcome);
}

void beginAttacks(Battle& battle, const Actor& first) {
    battle.taps.haveBegun = true;
    TurnMarks& marks = battle.marks;
    marks.firstAttackRequested = marks.hasAttackedForTurnCountdown = marks.turnActionTaken = true;
    battle.field.allies.each([&battle](Actor& ally) {
        ally.status.sitsOut = !canStrike(battle, ally);
        ally.status.hadJointSlot = holdsJointSlot(battle, ally);
    });
    keepCounts(battle);
    TeamStatus& party = battle.field.status;
    battle.evaluators.healthAtTap = party.teamHp;
    party.damageSinceAttack = 0;
    party.healedBeforeAttack = std::exchange(party.healedSinceAttack, 0);
    party.useEnemyCountAtAttack = true;
    party.enemyCountAtAttack = battle.field.enemies.count(&Actor::isLeft);
    if (!first.isHungry()) {
        party.lastTurnDamage = party.lastTurnOverkill = 0;
        party.lastTurnDamageRecorded = false;
    }
}

void addTurnUp(Battle& battle) {
    if (std::exchange(battle.taps.areAddedUp, true)) {
        return;
    }
    scoreTurn(battle);
    battle.progress.combos += battle.taps.comboCount;
    battle.progress.damage += battle.taps.damage.total;
}

void addCutTurnUp(Battle& battle) {
    battle.field.allies.each([&battle](Actor& ally) {
        if (ally.status.actionState != ActionState::Idle) {
            battle.progress.attacks += std::exchange(ally.status.hasAttacked, false);
        }
    });
    addTurnUp(battle);
}

void settleAttacks(Battle& battle) {
    if (battle.marks.firstAttackRequested) {
        noteTurnDamage(battle);
    } else if (!battle.field.status.lastTurnDamageRecorded) {
        battle.field.status.lastTurnDamage = battle.field.status.lastTurnOverkill = 0;
    }
    noteBurns(battle);
    settleLaterEffects(battle);
}

void endTurn(Battle& battle, Outcome& outcome) {
    settleAttacks(battle);
    wearEnemiesDown(battle, outcome);
    // Before those come back who were blown away: they keep a blank one for a turn.
    releaseBlankSlots(battle);
    countDown(battle, Team::Allies, kAllyCounters, outcome);
    changeFormsByExceed(battle, outcome);
    countDown(battle, Team::Enemies, {{Counter::Bind}}, outcome);
    countForcedTiredness(battle.field);
    showWhoStoodIn(battle, outcome);
    endSpecials(battle, outcome);
    forgetTurn(battle);
    drawEnemiesParalysis(battle);
    ++battle.progress.waveTurns;
    battle.marks.turnActionTaken = false;
    battle.memory.hasLostAttacks = false;
}

void endEnemyTurn(Battle& battle, Outcome& outcome) {
    if (!battle.marks.turnActionTaken) {
        passCrew(battle, outcome);
    }
    drawSlots(battle, outcome);
    // States in their last turn still work.
    wearPartyDown(battle, outcome);
    passForms(battle, outcome);
    passStates(battle, outcome);
    passGauges(battle, outcome);
    countForcedTiredness(battle.field);
    // The enemies' opening is no turn for the map.
    if (battle.progress.waveTurns > 0) {
        countMapEffects(battle);
    }
    // Who fell as the attacks ended may have struck once more.
    showWhoStoodIn(battle, outcome);
    endSupportTerm(battle, SupportTerm::Turn, outcome);
    answerEnemiesStates(battle, outcome);
    forgetTurn(battle);
    forgetOwnAccord(battle);
    endRound(battle);
}

void leaveWave(Battle& battle, Outcome& outcome, bool followsPartner) {
    if (battle.memory.weighsOccasions) {
        endOccasions(battle);
    }
    // Captains who were bound for this turn still are.
    endPartysAttacks(battle, true, outcome);
    endSupportTerm(battle, SupportTerm::Round, outcome);
    endSupportTerm(battle, SupportTerm::Turn, outcome);
    battle.field.status.supportWaveConditionChecked = false;
    // One that was won without an attack has taken no turn.
    if (battle.marks.firstAttackRequested) {
        passCrew(battle, outcome);
    }
    if (!followsPartner) {
        countDown(battle, Team::Allies, kAllyCounters, outcome);
        changeFormsByExceed(battle, outcome);
        releaseBlankSlots(battle);
        passForms(battle, outcome);
    }
    endSpecials(battle, outcome);
    battle.marks.turnActionTaken = false;
    battle.field.status.damageSinceAttack = 0;
    battle.field.status.lockSelectTarget = -1;
    battle.taps.isTargetChosen = false;
    endRound(battle);
}

void continueBattle(Battle& battle, Outcome& outcome) {
    battle.marks.turnActionTaken = false;
    battle.field.status.killTurnCount = 0;
    battle.field.status.killedThisTurn = false;
    for (const Counter counter : kPaidCounters) {
        battle.field.allies.each([&](Actor& ally) { free(battle, ally, counter, outcome); });
    }
    clearPartyStates(battle, outcome);
    endState(battle, StateKind::ShipBind, outcome);
    battle.field.status.addedMaxHp = battle.field.status.decreasedMaxHp = 0;
    loseTerritories(battle.field);
    endForms(battle, outcome);
    forgetCaptainActions(battle, outcome);
    forgetSentEffects(battle);
    // What wears the party down ends, but nobody gains a turn: gauges and barriers stay.
    battle.marks.firstAttackRequested = false;
    chargeSkills(battle, outcome);
    beginSkillsAnew(battle);
    refreshBonuses(battle, outcome);
    if (battle.marks.hasAttackedForTurnCountdown) {
        drainPower(battle, outcome);
    }
    raiseParty(battle, outcome);
    countDownAll(battle, outcome);
    redrawSlots(battle, outcome);
    forgetUses(battle, true);
    movePersistRandoms(battle);
    clearStocks(battle);
    forgetGauges(battle);
    forgetEnemySkills(battle);
    takeStockedHealing(battle.field);
    healthChanged(battle);
    if (battle.field.status.fortressActive) {
        fallFortress(battle, outcome);
    }
    forgetSpecials(battle);
    endRound(battle);
}

bool doesRevivalEndTurn(const Battle& battle) {
    const GameOverReason reason = battle.field.status.gameOverReason;
    return reason == GameOverReason::None || reason == GameOverReason::AfterAttack;
}

void reviveParty(Battle& battle, Outcome& outcome) {
    // The party fell before the turn could pass.
    const bool passes = doesRevivalEndTurn(battle);
    if (passes) {
        passGauges(battle, outcome);
    }
    // A party that fell between its attacks goes on with that turn.
    const bool goesOn = std::exchange(battle.marks.turnActionTaken, false);
    for (const StateKind gained : {StateKind::GainedTypes, StateKind::EnemyGainedTypes}) {
        if (battle.field.status.state(gained).turn == 1) {
            endState(battle, gained, outcome, true);
        }
    }
    raiseParty(battle, outcome);
    if (battle.field.status.gameOverReason == GameOverReason::AfterAttack) {
        countDown(battle, Team::Allies, kAllyCounters, outcome);
    }
    if (passes) {
        passCrew(battle, outcome);
        passForms(battle, outcome);
        // What hinders the party loses its turn only as the turn that goes on ends.
        const Meanwhile attacked(battle.marks.firstAttackRequested, goesOn);
        passStates(battle, outcome);
    } else {
        movePersistRandoms(battle);
    }
    drawSlots(battle, outcome);
    forgetUses(battle, false);
    healthChanged(battle);
    endBrokenFortress(battle, outcome);
    forgetSpecials(battle);
    endRound(battle, passes);
    battle.marks.turnActionTaken = goesOn;
}

}  // namespace Quest
