#include "battle/flow/Ends.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/EarnedHealing.h"
#include "battle/effects/GameOver.h"
#include "battle/effects/TotalDamage.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/Stories.h"
#include "battle/partner/PartnerHub.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/rules/TurnLimit.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"

namespace Quest {
namespace {

constexpr int kTicksBetweenWaves = 20;

bool hasBombs(const Battle& battle) {
    return !battle.field.status.foldBombItems.empty();
}

}  // namespace

void finishTurn(BattleRun& run) {
    Battle& battle = *run.battle;
    run.events->send(TurnEnd{battle.turn});
    if (run.partner) {
        run.partner->endTurn(false);
    }
    if (battle.turn == Team::Allies) {
        run.logic->apply(endTurn);
        fellTheBeaten(run, nullptr, true);
        battle.turn = Team::Enemies;
        run.logic->enter(DirectorState::EnemyTurn);
        saveBattle(run);
        tellStory(run, StoryMoment::TurnEnds);
    } else {
        if (run.partner) {
            run.partner->recorder().endEnemyTurn();
        }
        run.logic->apply(endEnemyTurn);
        fellTheBeaten(run, nullptr, true);
        battle.turn = Team::Allies;
        playBattleSE("se_quest_tap_start.ogg");
        // The enemies' opening brings no harm besides their attacks.
        enterNextHarm(run, battle.progress.waveTurns > 0 ? DirectorState::AttacksEnd
                                                         : DirectorState::MapTurnEndEffect);
    }
}

void winWave(BattleRun& run) {
    Battle& battle = *run.battle;
    // Paid before the battle is saved, so that nobody gets around it by leaving the game.
    if (run.logic->state() == DirectorState::PlayerTurn && !battle.isLastWave() &&
        paysForHunger(battle)) {
        run.logic->enter(DirectorState::HungryDamage);
        return;
    }
    if (battle.turn == Team::Allies) {
        settleAttacks(battle);
    }
    addTurnUp(battle);
    // Whoever goes on from here has beaten the wave's enemies.
    saveBattle(run, SaveWay::Now);
    if (battle.isLastWave()) {
        finishWave(run);
    } else {
        // The souls heal as the wave ends, so they have to arrive first.
        letSoulsFly(run);
        run.logic->enter(DirectorState::SorbelHeal);
    }
}

void finishWave(BattleRun& run) {
    Battle& battle = *run.battle;
    if (!battle.isLastWave()) {
        run.logic->apply(endEnemiesAttacks);
    }
    // After the partner's victory the damage since this player's turn counts in his next one.
    if (!followsPartner(run)) {
        forgetDamageTaken(battle);
    }
    battle.quest.result.setTurns(battle.progress.wave, battle.progress.battleTurns);
    run.events->send(WaveClear{});
    showTotalDamage(run);
    const bool hasBeenHarmed = std::exchange(battle.memory.hasTurnHarmed, false);
    if (!battle.isLastWave() && !hasBeenHarmed) {
        countMapEffects(battle);
        bringHarmAfterWave(run);
    }
    if (run.partner) {
        run.partner->endTurn(true);
    }
    if (battle.isLastWave()) {
        if (run.partner) {
            run.partner->sendEnd();
        }
        run.logic->enter(DirectorState::LastWaveCleared);
        return;
    }
    ++battle.progress.wave;
    battle.memory.isWaveOver = true;
    enterNextHarm(run, hasBeenHarmed ? DirectorState::MapTurnEndEffect : DirectorState::AttacksEnd);
}

bool isWaveFinished(const Battle& battle) {
    return std::ssize(battle.quest.result.turnsPerWave) > battle.progress.wave;
}

void enterNextHarm(BattleRun& run, DirectorState after) {
    const struct {
        DirectorState state;
        bool (*isDue)(const Battle& battle);
    } kHarms[]{{DirectorState::HurtSelfTurnEnd, hurtsItself},
               {DirectorState::BombExplosion, hasBombs},
               {DirectorState::MapTurnEndEffect, isMapEffectDue}};
    // A map heals nobody who has fallen by his own doing.
    const bool isLost = after != DirectorState::AttacksEnd && run.battle->field.status.teamHp <= 0;
    for (const auto& [state, isDue] : kHarms) {
        const bool isVain = isLost && state == DirectorState::MapTurnEndEffect;
        if (state > after && !isVain && isDue(*run.battle)) {
            run.logic->enter(state);
            return;
        }
    }
    if (run.battle->memory.isWaveOver) {
        run.logic->enter(DirectorState::WaveEndWait);
        run.logic->delay(kTicksBetweenWaves);
    } else {
        run.logic->enter(DirectorState::EnemyTurnEnd);
    }
}

void loseBattle(BattleRun& run, GameOverReason reason) {
    Battle& battle = *run.battle;
    battle.field.status.gameOverReason = reason;
    if (battle.taps.attackCount > 0) {
        addCutTurnUp(battle);
    }
    workOutScores(battle, false);
    // The skill that has felled the party ends here for whoever leaves the game.
    noteEnemySkill(battle);
    run.logic->enter(DirectorState::QuestEnd);
    // So that whoever leaves the game now comes back to the question.
    saveBattle(run, SaveWay::Now);
    const std::optional<Rescue> rescue = findRescue(battle, battle.field.status.teamHp <= 0);
    // Only who stands up by another form keeps his slot.
    if (!rescue || rescue->kind != Rescue::Kind::Tolu) {
        battle.field.allies.each([](Actor& ally) {
            ally.status.chanceSlot = Slot::Blank;
            ally.status.hasChanceSlot = false;
        });
    }
    // The partner has told us of it, or he has to know: once nobody can pay for the party any more.
    const bool isAsked = run.hasPlayer && mayPayToGoOn(battle);
    if (run.partner && !rescue && !isAsked && reason != GameOverReason::Resumed) {
        run.partner->sendEnd();
    }
    run.elements->add<GameOver>(rescue);
}

bool followsPartner(const BattleRun& run) {
    return run.partner && run.partner->turns().followsPartner();
}

DirectorState nextTurnOf(const BattleRun& run) {
    return run.partner && run.battle->isCoop() ? DirectorState::CoopTurnStart
                                               : DirectorState::PlayerTurnStart;
}

bool loseIfFallen(BattleRun& run, GameOverReason reason) {
    int64_t& health = run.battle->field.status.teamHp;
    if (run.isLesson) {
        // Nobody falls while he learns.
        health = std::max<int64_t>(1, health);
    }
    if (health > 0) {
        return false;
    }
    loseBattle(run, reason);
    return true;
}

bool areEnemiesBeaten(const BattleRun& run) {
    return run.battle->field.enemies.all(&Actor::isDead);
}

bool isEnemyFalling(const BattleRun& run) {
    return run.battle->field.enemies.find(
        [](const Actor& enemy) { return enemy.status.actionState == ActionState::Dying; });
}

bool isWaveWon(const BattleRun& run) {
    return areEnemiesBeaten(run) && run.battle->allStopped(Team::Allies);
}

}  // namespace Quest
