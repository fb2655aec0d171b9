/*
 * Decides in which illustration a character is shown and picks the file or animation for it. The
 * functions share one convention: above 0 is an illustration, anything lower means his ordinary
 * pictures.
 */
#include "ui/character/ShownIllust.h"

#include "data/character/CharacterDataLite.h"
#include "db/models/user/UserCharacterSelectIllustModel.h"
#include "ui/util/UtilityForCharacter.h"

int64_t getShownIllust(const CharacterDataLite& character) {
    if (!character.hasImmersiveIllust) {
        return -1;
    }
    const int64_t chosen =
        UserCharacterSelectIllustModel::getUserCharacterSelectIllust(character.userCharacterId);
    const auto& illusts = character.immersiveIllustCharacterIds;
    // A choice of 0 counts as none: ids {12, 15} then give 12, and an empty list gives back the 0.
    return chosen > 0 || illusts.empty() ? chosen : illusts.front();
}

std::string getFigureFile(int characterId, int64_t illust) {
    using namespace UtilityForCharacter;
    return illust > 0 ? getImmersiveCharacterEntireFilename(characterId, illust)
                      : getCharacterEntireFilename(characterId);
}

RZSSPlayer* createPaintedFigure(int characterId, int64_t illust, int step) {
    using namespace UtilityForCharacter;
    return illust > 0 ? createEffectedImmersiveCharacterEntireSSPlayer(characterId, illust, step)
                      : createEffectedCharacterEntireSSPlayer(characterId, step);
}
