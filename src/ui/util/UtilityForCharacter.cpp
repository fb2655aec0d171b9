#include "ui/util/UtilityForCharacter.h"

#include "framework/core/TextFormat.h"

std::string UtilityForCharacter::getCharacterIconFilename(int characterId) {
    return formatText("character_%04d_t1.png", characterId);
}
