#pragma once

#include "battle/actors/Actor.h"

namespace Quest {

struct CharacterRecord;

engine::Ref<Actor> makeActor(const CharacterRecord& record, Team team);

}  // namespace Quest
