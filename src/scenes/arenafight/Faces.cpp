/*
 * Cuts a character's picture to the shape of a mask; for an id of zero or less no picture is asked
 * for.
 */
#include "scenes/arenafight/Faces.h"

#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/CCMask.h"

namespace arenafight {

engine::Node* createFace(const std::string& mask, int characterId, float scale, float drop) {
    engine::Node* const face =
        characterId > 0 ? CCMask::createFromMiddle(
                              mask, UtilityForCharacter::getWorldMapCharacterFilename(characterId),
                              {0, drop}, scale)
                        : nullptr;
    // A caller can add this without a check, while createFigure below hands on null, which its
    // caller has to test.
    return face ? face : engine::Node::create();
}

engine::Node* createFigure(const std::string& mask, int characterId, float scale,
                           const engine::Point& place) {
    return characterId > 0
               ? CCMask::createFromCorner(
                     mask, UtilityForCharacter::getCroppingCharacterEntireFilename(characterId),
                     place, scale)
               : nullptr;
}

}  // namespace arenafight
