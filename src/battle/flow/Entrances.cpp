/*
 * Builds what stands for an enemy on the screen: figure, shadow, bar, turn number and state signs,
 * each added as an element of its own for the same actor. Enemies that aren't the partner's also
 * fade in and go on to markStrong, which flags and marks the dangerous ones.
 */
#include "battle/flow/Entrances.h"

#include "battle/actors/Battle.h"
#include "battle/bars/EnemyBar.h"
#include "battle/characters/AppearStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/CharacterShadow.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/RaidBoss.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/EnemyStates.h"
#include "battle/signs/EnemyTurnNumber.h"

namespace Quest {
namespace {

// Who could nearly fell the party with one blow, or is a raid's greatest boss.
void markStrong(BattleRun& run, Actor& enemy) {
    // With a total health of 10000 an attack of 8001 is formidable, and one of 8000 isn't.
    constexpr double kShare = 0.8;
    const auto health = static_cast<double>(run.battle->field.status.totalMaxHp);
    const bool isFormidable = static_cast<double>(enemy.parameter.attack) > kShare * health;
    const bool isGreatest = isGreatestBoss(*run.battle, enemy);
    enemy.abnormalState.formidableFlag = isFormidable;
    // A resumed battle gets the flag again, but not the effect. Where both conditions hold, the
    // boss effect is shown.
    if (!run.resumed && (isFormidable || isGreatest)) {
        run.elements->add<Effect>(
            isGreatest ? "quest_effect_vincla_ultra_boss.ssd" : "quest_effect_strong.ssd",
            overOf(enemy), FieldDepth::FormidableMark);
    }
}

}  // namespace

void showEnemy(BattleRun& run, const engine::Ref<Actor>& enemy) {
    auto* character = run.elements->add<CharacterScElm>(enemy);
    // Copies take the place of those who are there already.
    if (!enemy->isPartners) {
        character->addStep(std::make_unique<AppearStep>(*character));
    }
    run.elements->add<CharacterShadow>(enemy);
    run.elements->add<EnemyBar>(enemy);
    // This comes behind the adding, so that the new bar is there to be arranged with its side.
    EnemyBar::arrange(run, enemy->isPartners);
    run.elements->add<EnemyTurnNumber>(enemy);
    run.elements->add<EnemyStates>(enemy);
    if (!enemy->isPartners) {
        markStrong(run, *enemy);
    }
}

}  // namespace Quest
