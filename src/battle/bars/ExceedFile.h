#pragma once

#include <string>

#include "battle/actors/ExceedReach.h"

namespace Quest {

// An exceed skill's animations differ by what it strengthens: attributes, types or both.
inline std::string exceedFile(const Actor& actor, const std::string& rest) {
    const ExceedKind kind = exceedKindOf(actor);
    return (kind == ExceedKind::Multiple ? "ex"
            : kind == ExceedKind::Type   ? "type"
                                         : "attribute") +
           ("_supernaturalization_" + rest);
}

}  // namespace Quest
