/*
 * Cuts a character's picture to the shape of a mask, and gives an empty node when the mask or the
 * character's picture is missing.
 */
#include "scenes/fight/Faces.h"

#include "engine/Sprite.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/CCMask.h"

namespace arena {

engine::Node* createFace(const std::string& maskFile, int characterId, float scale, float rise) {
    engine::Sprite* const mask = engine::Sprite::create(maskFile);
    engine::Sprite* const face =
        mask && characterId > 0 ? UtilityForCharacter::getWorldMapCharacterSprite(characterId)
                                : nullptr;
    if (!face) {
        return engine::Node::create();
    }
    face->setScale(scale);
    // For a mask of 100 by 80 and a rise of 6 the face sits at (50, 46).
    face->setPosition(engine::Rect({}, mask->getContentSize()).center() +
                      engine::Point{0, rise});
    return CCMask::create(mask, face);
}

}  // namespace arena
