#pragma once

#include <string>

// The pictures of characters.
namespace UtilityForCharacter {

std::string getCharacterIconFilename(int characterId);

}  // namespace UtilityForCharacter
