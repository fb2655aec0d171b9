#pragma once

#include <span>
#include <string>

#include "data/character/CharacterDataDetail.h"

// What a voyage's missions ask of a crew.
namespace VoyageMissions {

// Empty places don't count; "crew" has the helper's captain, too. What can't be read isn't met.
bool isMet(const std::string& type, const std::string& constraints,
           std::span<const CharacterDataDetail* const> crew);

// All missions of a quest up to a level.
bool areMet(int questId, int level, std::span<const CharacterDataDetail* const> crew);

}  // namespace VoyageMissions
