#include "scenes/arenafight/Faces.h"

#include "engine/Sprite.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/CCMask.h"

namespace arenafight {

engine::Node* createFace(const std::string& maskFile, int characterId, float scale, float rise) {
    engine::Sprite* const mask = engine::Sprite::create(maskFile);
    engine::Sprite* const face = mask && characterId > 0
                                     ? UtilityForCharacter::getWorldMapCharacterSprite(characterId)
                                     : nullptr;
    if (!face) {
        return engine::Node::create();
    }
    face->setScale(scale);
    // Of taller ones the head is seen, over which their pictures leave some room.
    constexpr float kHead = 0.86f;
    const engine::Size room = mask->getContentSize();
    const bool isTall = face->getContentSize().height * scale > room.height;
    face->setAnchorPoint({0.5f, isTall ? kHead : 0.5f});
    face->setPosition({room.width / 2, isTall ? room.height : room.height / 2 + rise});
    return CCMask::create(mask, face);
}

engine::Node* createFigure(const std::string& maskFile, int characterId, float scale,
                           const engine::Point& place) {
    engine::Sprite* const mask = engine::Sprite::create(maskFile);
    engine::Sprite* const figure =
        mask && characterId > 0
            ? UtilityForCharacter::createCroppingCharacterEntireSprite(characterId)
            : nullptr;
    if (!figure) {
        return nullptr;
    }
    figure->setScale(scale);
    figure->setPosition(place);
    return CCMask::create(mask, figure);
}

}  // namespace arenafight
