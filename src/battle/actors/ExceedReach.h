#pragma once

#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;

// What a character's exceed skill strengthens: attributes, types or both.
struct ExceedReach {
    ExceedKind kind = ExceedKind::Attribute;
    std::vector<Attribute> attributes;
    std::vector<CharacterType> types;
};

ExceedKind exceedKindOf(const Actor& user);
ExceedReach exceedReachOf(const Actor& user);

}  // namespace Quest
