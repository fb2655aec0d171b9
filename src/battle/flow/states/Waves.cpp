#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/bars/EnemyBar.h"
#include "battle/characters/AppearStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/Announcements.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/Ends.h"
#include "battle/flow/EventManager.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/States.h"
#include "battle/taps/Targets.h"

namespace Quest::states {
namespace {

bool isBossWave(const BattleRun& run) {
    const Wave* wave = run.battle->wave();
    return wave && wave->isBoss;
}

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

void addEnemies(BattleRun& run, const std::vector<CharacterRecord>& records) {
    int place = 0;
    for (const CharacterRecord& record : records) {
        if (record.isUnread || place == Party::PLACES) {
            continue;
        }
        const engine::Ref<Actor> enemy = makeActor(record, Team::Enemies);
        enemy->originalSlotIndex = enemy->slotIndex = place;
        run.battle->field.enemies.set(place++, enemy);
        auto* character = run.elements->add<CharacterScElm>(enemy);
        character->addStep(std::make_unique<AppearStep>(*character));
        run.elements->add<EnemyBar>(enemy);
    }
}

void runOn(BattleRun& run) {
    constexpr int kTicks = 15;
    const Background& background = run.battle->quest.background;
    const Wave* wave = run.battle->wave();
    const auto own = background.scrollOpts.find(wave ? wave->number : 0);
    const float distance = own == background.scrollOpts.end() ? background.scroll : own->second;
    run.events->send(SetBGScroll{distance, kTicks});
}

}  // namespace

bool tellWaveStory(BattleRun& run) {
    tellStory(run, StoryMoment::WaveBegins);
    return true;
}

bool startNextWave(BattleRun& run) {
    if (hasPartyFallen(run, GameOverReason::BetweenWaves)) {
        return false;
    }
    run.battle->marks = {};
    runOn(run);
    if (!isBossWave(run) && !hasStory(run, StoryMoment::BeforeFight)) {
        showWave(run);
    }
    return true;
}

bool tellStoryBeforeFight(BattleRun& run) {
    const bool isTold = tellStory(run, StoryMoment::BeforeFight);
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
    battle.progress.waveTurns = 0;
    removeEnemies(run);
    if (const Wave* wave = battle.wave()) {
        addEnemies(run, wave->characters);
    }
    moveCursor(battle, nullptr);
    return true;
}

bool decideWhoBegins(BattleRun& run) {
    const bool areEnemiesFirst = run.enemyAI->hasPreemptiveAct();
    if (areEnemiesFirst) {
        run.enemyAI->startWave();
    }
    run.battle->turn = areEnemiesFirst ? Team::Enemies : Team::Allies;
    run.logic->enter(areEnemiesFirst ? DirectorState::EnemyTurn : DirectorState::PlayerTurnStart);
    tellStory(run, StoryMoment::TurnBegins);
    return false;
}

}  // namespace Quest::states
