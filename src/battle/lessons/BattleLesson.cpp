/*
 * Gives a lesson its way to reach an ally of the running battle by character id instead of slot.
 */
#include "battle/lessons/BattleLesson.h"

#include "battle/actors/Battle.h"
#include "battle/run/BattleRun.h"
#include "ui/tutorial/Lesson.h"

namespace Quest {

BattleLesson::~BattleLesson() = default;

Actor* BattleLesson::member(int characterId) const {
    return m_run.battle->field.allies.find(
        [=](const Actor& ally) { return ally.parameter.characterId == characterId; });
}

}  // namespace Quest
