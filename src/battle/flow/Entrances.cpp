#include "battle/flow/Entrances.h"

#include "battle/actors/Battle.h"
#include "battle/bars/EnemyBar.h"
#include "battle/signs/EnemyTurnNumber.h"
#include "battle/signs/EnemyStates.h"
#include "battle/characters/AppearStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/CharacterShadow.h"
#include "battle/effects/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {

void showEnemy(BattleRun& run, const engine::Ref<Actor>& enemy) {
    auto* character = run.elements->add<CharacterScElm>(enemy);
    // Copies take the place of those who are there already.
    if (!enemy->isPartners) {
        character->addStep(std::make_unique<AppearStep>(*character));
    }
    run.elements->add<CharacterShadow>(enemy);
    run.elements->add<EnemyBar>(enemy);
    run.elements->add<EnemyTurnNumber>(enemy);
    run.elements->add<EnemyStates>(enemy);
}

void pointOutIfStrong(BattleRun& run, Actor& enemy) {
    constexpr double kStrong = 0.8;
    constexpr int kHeightOfUnit = 15;
    const Battle& battle = *run.battle;
    const RaidQuest& raid = battle.raid;
    const bool isSuperBoss =
        raid.questType == RaidQuest::Type::SuperBoss &&
        enemy.parameter.userCharacterId == static_cast<uint64_t>(raid.bossQuestEnemyId);
    const bool isStrong = static_cast<double>(enemy.parameter.attack) >
                          kStrong * static_cast<double>(battle.field.status.totalMaxHp);
    if (isStrong) {
        enemy.abnormalState.formidableFlag = true;
    }
    if (isStrong || isSuperBoss) {
        const auto height = static_cast<float>(kHeightOfUnit * enemy.parameter.unitSize);
        run.elements->add<Effect>(
            isSuperBoss ? "quest_effect_vincla_ultra_boss.ssd" : "quest_effect_strong.ssd",
            engine::Point(enemy.transform.x, enemy.transform.y + height),
            FieldDepth::FormidableMark);
    }
}

}  // namespace Quest
