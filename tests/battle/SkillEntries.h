#pragma once

#include <utility>

#include "battle/data/SkillData.h"

// What a skill does and asks for, as a quest's answer would bring it. Its type by the family: an
// EffectType, or a CaptainEffect and the like.
namespace Quest {

template <class Type>
SkillEffect effect(Type type, Arguments::Texts texts = {}) {
    return {static_cast<int>(type), "", Arguments(std::move(texts))};
}

template <class Type>
SkillCondition condition(Type type, Arguments::Texts texts = {}) {
    return {effect(type, std::move(texts))};
}

}  // namespace Quest
