#include "battle/actors/FillActor.h"

#include "battle/data/CharacterRecord.h"

namespace Quest {

engine::Ref<Actor> makeActor(const CharacterRecord& record, Team team) {
    auto actor = engine::Ref<Actor>::adopt(new Actor());
    actor->team = team;
    actor->transform = {record.column, record.row, record.x,     record.y,      record.scale,
                        record.x,      record.y,   record.scale, record.reverse};
    auto& parameter = actor->parameter;
    parameter.userCharacterId = record.userCharacterId;
    parameter.characterId = record.characterId;
    parameter.attribute = static_cast<Attribute>(record.attribute);
    parameter.characterType = static_cast<CharacterType>(record.characterType);
    parameter.unitSize = record.unitSize;
    parameter.health = parameter.maxHealth = record.health;
    parameter.attack = record.attack;
    parameter.attackDestination = record.attackDestination;
    parameter.attackDestinationOffset = record.attackDestinationOffset;
    parameter.movementSpeed = record.movementSpeed;
    parameter.combo = record.combo;
    parameter.tapDifficulty = record.tapDifficulty;
    parameter.motionSsdPrefix = record.motionSsdPrefix;
    actor->enemyAI = {record.attackInterval, record.startAt};
    return actor;
}

}  // namespace Quest
