/*
 * Takes an enemy from the loss of its last health to the spoils it leaves. bookKill rewards the
 * killer and notes the kill, beginLastAct and standUp lead the enemy into its dying act and back
 * out of it, and useLastEffects and takeSpoils finish it. Two flags on the enemy keep steps from
 * being repeated: dyingStarted for the booking and deathProcessed for the spoils. standUp clears
 * only the first, so an enemy that has risen can be booked again.
 */
#include "battle/rules/Kills.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Defence.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/EnemyTargets.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/StateEnds.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

// What an enemy is rid of before its last act.
constexpr std::array kHindrances{Counter::DeadlyPoison, Counter::Guts, Counter::Strike,
                                 Counter::Charm, Counter::EnemyParalysis};

// A price on the enemy's head is paid in turns of the killer's skill.
void payBounty(Battle& battle, Actor& enemy, Actor* killer, Going how, Outcome& outcome) {
    const bool isPaid = killer && killer->team == Team::Allies && hasBounty(battle, *killer, enemy);
    if (isPaid && enemy.abnormalState.bountyHeadValue > 0) {
        chargeSkill(killer->skill, enemy.abnormalState.bountyHeadValue);
        outcome.entries.emplace_back(Cue{CueKind::TurnCounterDown, killer});
    }
    // That it has fallen here counts, whoever has felled it.
    const bool isFelled = how == Going::ByAttack || how == Going::BySkill;
    // Once set it stays set, whoever falls later. It is read before the bounty is freed below.
    battle.memory.hasFelledWanted |= isFelled && enemy.abnormalState.bountyHeadTurns > 0;
    // Even if it stands up once more.
    free(battle, enemy, Counter::BountyHead, outcome);
}

// What allies were worth at their best, for the screens after the battle.
void noteBestAttacks(Battle& battle) {
    QuestResult& result = battle.quest.result;
    battle.field.allies.each([&](const Actor& ally) {
        const auto place = static_cast<size_t>(ally.originalSlotIndex);
        // A negative slot index becomes a huge number in the cast, and fails this check too.
        if (place < result.maxValuePerSlot.size()) {
            int& best = result.maxValuePerSlot[place];
            // The attack keeps its highest value over all kills, while the factors noted below are
            // overwritten by those of the latest one.
            best = std::max(best, ally.parameter.baseAttack);
        }
        // However long the lists are that a save has brought.
        const auto note = [place](std::vector<float>& list, double factor) {
            if (place < list.size()) {
                list[place] = static_cast<float>(factor);
            }
        };
        const BoardFactors board = boardFactors(battle, ally);
        note(result.mapGameAttackBuffPerSlot, board.raised);
        note(result.mapGameAttackDebuffPerSlot, board.lowered);
        note(result.intrusionAttackBuffPerSlot, battle.quest.mapGameIntrusionEffect.coefficient);
    });
}

}  // namespace

void bookKill(Battle& battle, Actor& enemy, Actor* killer, Going how, Outcome& outcome) {
    // The flag is set and its old value tested in one step, so only the first call for a death
    // sees isNew as true.
    const bool isNew = !std::exchange(enemy.status.dyingStarted, true);
    // A last act comes first, and may be to run off.
    if (how == Going::OnFoot || (isNew && how != Going::ByPartner && !hasDeathAct(enemy))) {
        countKill(battle);
    }
    if (!isNew) {
        return;
    }
    forgetDelayed(battle, enemy, outcome);
    TeamStatus& party = battle.field.status;
    // The taunt held the party's aim on this enemy's cell, so it ends with the enemy.
    if (party.lockSelectTarget == cellOf(enemy)) {
        endState(battle, StateKind::Taunt, outcome);
    }
    payBounty(battle, enemy, killer, how, outcome);
    noteBestAttacks(battle);
    scoreKill(battle, enemy);
    const bool isAllys = killer && killer->team == Team::Allies;
    if (isAllys) {
        battle.memory.finishingActor = killer;
    }
    if (how != Going::ByPartner) {
        // An index of -1 means that no ally has beaten it.
        enemy.enemyAI.defeaterIndex = isAllys ? killer->originalSlotIndex : -1;
        party.killedThisTurn = true;
        answerFallen(battle, enemy, killer, how == Going::BySkill);
    }
}

void beginLastAct(Battle& battle, Actor& enemy, Outcome& outcome) {
    enemy.status.actionState = ActionState::DyingActs;
    enemy.enemyAI.actState = EnemyAI::CHOOSES;
    // standUp takes a wait of zero as the sign that it has to be filled up again.
    enemy.enemyAI.attackTurns = 0;
    for (const Counter counter : kHindrances) {
        free(battle, enemy, counter, outcome);
    }
}

void standUp(Actor& enemy) {
    enemy.status.actionState = ActionState::Idle;
    // Without this, bookKill would take the next defeat for one already booked, and give no
    // reward.
    enemy.status.dyingStarted = false;
    if (enemy.enemyAI.attackTurns == 0) {
        // As after an attack.
        enemy.enemyAI.attackTurns = enemy.enemyAI.attackInterval;
    }
}

void useLastEffects(Battle& battle, Actor& enemy, Outcome& outcome) {
    letSoulOut(battle, enemy, outcome);
    // The soul goes out in any case, but the dying effects need somebody on the field.
    if (isAnybodyThere(battle.field)) {
        applyEffects(battle, enemy, enemy.enemyAI.dyingEffects, outcome);
    }
    if (battle.turn == Team::Allies) {
        answerEnemiesStates(battle, outcome);
    }
}

void takeSpoils(Battle& battle, Actor& enemy, Outcome& outcome) {
    // takeLateSpoils goes through all the dead, also those whose spoils are taken already. They
    // end here, so nothing is paid twice.
    if (std::exchange(enemy.status.deathProcessed, true)) {
        return;
    }
    // Called enemies do not count as defeats, but still bring money, experience and drops.
    if (!enemy.status.wasCalled) {
        battle.quest.result.addDefeat(battle.progress.wave);
    }
    Progress& progress = battle.progress;
    progress.money += enemy.money;
    progress.experience += enemy.parameter.exp;
    const CharacterDrop& drop = enemy.drop;
    if (drop.kind == DropKind::Money) {
        progress.money += std::max(0, drop.quantity);
    } else if (drop.kind != DropKind::None) {
        // Only a Wanted drop keeps its rarity; other kinds carry -1.
        progress.items.push_back({drop.kind, drop.kind == DropKind::Wanted ? drop.rarity : -1});
    }
    // An enemy without a last act has not been through beginLastAct, so the hindrances are freed
    // here as well.
    for (const Counter counter : kHindrances) {
        free(battle, enemy, counter, outcome);
    }
    for (const Counter counter :
         {Counter::Barrier, Counter::CharmLock, Counter::Formidable, Counter::BountyHead}) {
        free(battle, enemy, counter, outcome);
    }
    endOwnStates(battle, enemy, outcome);
}

void takeLateSpoils(Battle& battle, Outcome& outcome) {
    battle.field.enemies.each([&](Actor& enemy) {
        if (enemy.isDead()) {
            takeSpoils(battle, enemy, outcome);
        }
    });
}

}  // namespace Quest
