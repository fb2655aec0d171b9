#pragma once

#include <string>

#include "battle/actors/Actor.h"

namespace Quest {

// An exceed skill's animations differ by what it strengthens: attributes, types or both.
inline std::string exceedFile(const Actor& actor, const std::string& rest) {
    return (actor.usesExceedMultipleSkill ? "ex"
            : actor.usesExceedTypeSkill   ? "type"
                                          : "attribute") +
           ("_supernaturalization_" + rest);
}

}  // namespace Quest
