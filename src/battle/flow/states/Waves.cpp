/*
 * Leads the party from a beaten wave into the next and decides who acts first there. A wave is
 * left, the field scrolls on, number or boss warning appear, enemies are placed, first forms and
 * skills that go off by themselves follow, and then a turn begins. Some steps answer true when
 * done, while others enter the next state themselves and answer false. They share the battle's
 * progress and memory, where wave counts from 0, and run.resumed, which tells a reopened battle
 * from a fresh wave.
 */
#include <algorithm>
#include <optional>
#include <utility>

#include "battle/actors/BattleSave.h"
#include "battle/actors/FillActor.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/Announcements.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Soul.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/Entrances.h"
#include "battle/flow/Interludes.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/PartnerHub.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/presentations/SpeechBalloon.h"
#include "battle/rules/FirstForms.h"
#include "battle/rules/Kills.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Strength.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/taps/Targets.h"
#include "framework/core/FileName.h"

namespace Quest::states {
namespace {

bool isBossWave(const BattleRun& run) {
    const Wave* wave = run.battle->wave();
    return wave && wave->isBoss;
}

// Characters are ended before the places are emptied, because each one is looked up by its actor,
// which is no longer found on the field afterwards.
void removeEnemies(BattleRun& run) {
    Party& enemies = run.battle->field.enemies;
    enemies.each([&run](Actor& enemy) {
        if (CharacterScElm* character = run.elements->character(enemy)) {
            character->end();
        }
    });
    for (int i = 0; i < Party::PLACES; ++i) {
        enemies.set(i, nullptr);
    }
}

void runOn(BattleRun& run) {
    constexpr int kTicks = 15;
    const Background& background = run.battle->quest.background;
    const Wave* wave = run.battle->wave();
    // A wave may have its own distance under its number; otherwise the background's general one
    // counts. Without a wave, 0 is looked up.
    const auto own = background.scrollOpts.find(wave ? wave->number : 0);
    const float distance = own == background.scrollOpts.end() ? background.scroll : own->second;
    run.events->send(SetBGScroll{distance, kTicks});
    // The partner's crew is still there when he has won the wave.
    shownField(run).allies.each([&](const Actor& ally) {
        // The crew scrolls for the same 15 ticks as the background, so both stop together. At
        // distance 0 nobody is ordered to move.
        CharacterScElm* const character = run.elements->character(ally);
        if (character && distance > 0 && !ally.isBlownAway()) {
            character->order(orders::ScrollOn{kTicks});
        }
    });
}

// The souls of enemies who had fallen before the game was closed.
void showSouls(BattleRun& run) {
    // The remembered number limits the souls: with 2 remembered and three enemies down, only the
    // first two in the party's order get one.
    int souls = run.battle->memory.souls;
    run.battle->field.enemies.each([&](const Actor& enemy) {
        if (souls > 0 && !enemy.isStanding()) {
            run.elements->add<Soul>(enemy);
            --souls;
        }
    });
}

// This player has opened the wave, so its first turn is the partner's.
bool partnerBegins(const BattleRun& run) {
    return run.partner && run.partner->turns().opener() == TurnKeeper::Who::Me;
}

bool changeAtFirst(BattleRun& run, bool areSeen) {
    constexpr int kPause = 20;
    Outcome outcome;
    // First forms are taken only in wave 0. The pause is at least 20 ticks: if showing the outcome
    // takes 12, the director waits 20, if it takes 35, he waits 35.
    if (run.battle->progress.wave == 0 && takeFirstForms(*run.battle, areSeen, outcome)) {
        run.logic->delay(std::max(kPause, run.logic->show(outcome)));
    }
    return true;
}

// Who has given the party more health is seen once.
void noteHealthSkills(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](const Actor& ally) { mostHealthOf(battle, ally, &outcome); });
}

}  // namespace

void addEnemies(BattleRun& run, const std::vector<CharacterRecord>& records) {
    Party& enemies = run.battle->field.enemies;
    for (const CharacterRecord& record : records) {
        // Unread records and those for which no place is found are passed over, so fewer enemies
        // may come than there are records.
        const int place = record.isUnread ? -1 : enemies.placeFor(record.column, record.row);
        if (place < 0) {
            continue;
        }
        // Whoever held the place loses his character first, since after set() he can't be reached
        // through the party any more.
        if (const Actor* fallen = enemies.at(place)) {
            if (CharacterScElm* character = run.elements->character(*fallen)) {
                character->end();
            }
        }
        const engine::Ref<Actor> enemy = makeActor(record, Team::Enemies);
        enemy->originalSlotIndex = enemy->slotIndex = place;
        enemies.set(place, enemy);
        showEnemy(run, enemy);
    }
}

bool tellWaveStory(BattleRun& run) {
    tellStory(run, StoryMoment::WaveBegins);
    return true;
}

bool startNextWave(BattleRun& run) {
    if (loseIfFallen(run, GameOverReason::BetweenWaves)) {
        return false;
    }
    if (run.partner) {
        run.partner->leaveWave();
    }
    run.logic->apply([&run](Battle& battle, Outcome& outcome) {
        leaveWave(battle, outcome, followsPartner(run));
    });
    runOn(run);
    // The number is shown here only if neither a boss nor a story comes first. With a story in a
    // plain wave, tellStoryBeforeFight leads to it afterwards.
    if (!isBossWave(run) && !hasStory(run, StoryMoment::BeforeFight)) {
        showWave(run);
    }
    return true;
}

bool tellStoryBeforeFight(BattleRun& run) {
    const bool isTold = tellStory(run, StoryMoment::BeforeFight);
    // A boss wave goes to the warning even after a story. A plain wave without one goes there too,
    // but warnOfBoss then shows nothing.
    run.logic->enter(isBossWave(run) || !isTold ? DirectorState::BossWarning
                                                : DirectorState::WaveNumberAfterScript);
    return false;
}

bool warnOfBoss(BattleRun& run) {
    if (isBossWave(run)) {
        playBattleMusic(*run.battle);
        showBossWarning(run);
    }
    return true;
}

bool showWave(BattleRun& run) {
    const Battle& battle = *run.battle;
    if (const Wave* wave = battle.wave()) {
        showWaveNumber(run, wave->number, static_cast<int>(battle.quest.waves.size()));
    }
    return true;
}

bool tellStoryOfEnemies(BattleRun& run) {
    tellStory(run, StoryMoment::EnemiesCome);
    return true;
}

bool setUpWave(BattleRun& run) {
    Battle& battle = *run.battle;
    if (run.partner) {
        run.partner->replay().end();
    }
    removeEnemies(run);
    if (const Wave* wave = battle.wave()) {
        addEnemies(run, wave->characters);
    }
    if (run.resumed) {
        // The order matters: enemies called during the wave must have their places before the
        // saved values are laid over the field, and looks are refreshed last because the
        // characters were shown before those values arrived.
        layDownReplaced(battle, run.resumed->enemies);
        addEnemies(run, calledEnemies(battle, run.resumed->enemies));
        resumeEnemies(battle, run.resumed->enemies);
        run.resumed->memory.copyToEnemies(battle.field);
        battle.field.enemies.each([&run](Actor& enemy) {
            if (CharacterScElm* const character = run.elements->character(enemy)) {
                character->changeLook();
            }
        });
        run.logic->apply(takeLateSpoils);
        showSouls(run);
    } else {
        // Only a fresh wave starts counting its turns at 0 and runs beginWave; a resumed one keeps
        // its count and doesn't begin a second time.
        battle.progress.waveTurns = 0;
        run.logic->apply([&run](Battle& now, Outcome& outcome) {
            beginWave(now, outcome, followsPartner(run));
        });
        if (battle.progress.wave == 0) {
            run.logic->apply(noteHealthSkills);
        }
        if (beginChat(run)) {
            constexpr int kSecond = 45;
            run.logic->delay(kSecond);
        }
    }
    moveCursor(battle, nullptr);
    playBattleSE("se_quest_targetchange.ogg");
    return true;
}

bool chat(BattleRun& run) {
    // Asked again as long as there was another line to say, and done once none is left.
    return !sayNextLine(run);
}

bool showFirstForm(BattleRun& run) {
    const Battle& battle = *run.battle;
    if (battle.progress.wave > 0 || battle.isCoop()) {
        return true;
    }
    // The search serves as a loop that stops at the first ally whose change is shown, so at most
    // one cut-in plays. Allies without a first form, or with an unseen one, are passed over.
    battle.field.allies.find([&](const Actor& ally) {
        const std::optional<FirstForm> first = firstFormOf(battle, ally);
        const bool isShown = first && first->isSeen && isSafeFileName(first->animation);
        if (isShown) {
            playCutIn(run, ally, CutInKind::FirstForm);
        }
        return isShown;
    });
    return true;
}

bool changeAtSight(BattleRun& run) {
    return changeAtFirst(run, true);
}

bool changeUnseen(BattleRun& run) {
    return changeAtFirst(run, false);
}

void holdOpening(Battle& battle) {
    // One is added so that 0 can mean that nothing is held: wave 0 is kept as 1, and endOpening
    // sets 0 again.
    battle.quest.multiBattleData.heldWave = battle.progress.wave + 1;
}

void openBySkills(BattleRun& run) {
    Battle& battle = *run.battle;
    const bool isPartnerFirst = partnerBegins(run);
    if (isPartnerFirst) {
        holdOpening(battle);
    }
    // If the partner begins, the state for skills of their own is skipped here, and the held wave
    // remembers that they are still owed.
    run.logic->enter(isPartnerFirst ? DirectorState::WaveBattleStart : DirectorState::AutoActivate);
}

void endOpening(BattleRun& run) {
    closeWaveAnswers(*run.battle);
    run.battle->memory.answered = ActionMemory::Answered::All;
    run.battle->quest.multiBattleData.heldWave = 0;
}

bool useNextSkillOfItself(BattleRun& run) {
    Battle& battle = *run.battle;
    // The first of these skills may have beaten all enemies.
    if (!battle.field.enemies.find(&Actor::isStanding)) {
        return true;
    }
    // Each call sets off at most one thing and answers false, so the next call looks again: first
    // captains, then the caster of the party's state, then the map. True comes when nothing is due
    // or no enemy stands.
    battle.memory.answered = ActionMemory::Answered::Territories;
    if (letCaptainAnswer(run, {CaptainTrigger::Preemptive, CaptainTrigger::AutoActivate,
                               CaptainTrigger::AutoActivateInWave})) {
        // The skills of the others have cut-ins, which are heard.
        if (battle.memory.captainAnswers.back().first == CaptainTrigger::AutoActivateInWave) {
            playBattleSE("se_quest_skill_max.ogg");
        }
        return false;
    }
    const AbnormalState& state = battle.field.status.state(StateKind::AutoActivate);
    Actor* user = state.isInForce() ? battle.field.allies.at(state.casterIndex) : nullptr;
    if (user && !user->isBlownAway() && !user->status.usedSkillByAutoActivate) {
        // Marked before the skill plays; otherwise the next call would choose the same ally again
        // and never get to the map.
        user->status.usedSkillByAutoActivate = true;
        user->status.skipAutoActivateEffect = true;
        playSkill(run, *user, SkillKind::Skill);
        return false;
    }
    if (isMapOfWaveDue(battle)) {
        // It is seen before it hurts.
        if (std::exchange(battle.memory.isMapSeen, true)) {
            run.logic->apply(applyMapOfWave);
        } else {
            showBlowOfMap(run);
        }
        return false;
    }
    return true;
}

bool decideWhoBegins(BattleRun& run) {
    // Saved before anybody acts, so the save holds the wave as it stood before the first turn.
    saveBattle(run);
    if (run.partner) {
        run.partner->enterWave();
    }
    // Where two play, the one who plays first has the enemies' opening.
    const bool areEnemiesFirst = !partnerBegins(run) && run.enemyAI->hasPreemptiveAct();
    if (areEnemiesFirst) {
        if (run.partner) {
            // Recording starts before the enemies do, so their opening is in it from its first
            // act.
            run.partner->recorder().begin();
        }
        run.enemyAI->startWave();
    } else {
        playBattleSE("se_quest_tap_start.ogg");
    }
    // The turn is set before the state is entered. Without an enemies' opening it belongs to the
    // allies, and nextTurnOf picks the state, also when the partner begins.
    run.battle->turn = areEnemiesFirst ? Team::Enemies : Team::Allies;
    run.logic->enter(areEnemiesFirst ? DirectorState::EnemyTurn : nextTurnOf(run));
    tellStory(run, StoryMoment::TurnBegins);
    return false;
}

}  // namespace Quest::states
