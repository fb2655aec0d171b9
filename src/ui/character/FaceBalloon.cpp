/*
 * Shows the balloon's animation for one side and sets a masked face on it, at the place of a part
 * of that animation. The place is read once, in init(), so the face doesn't follow if the part
 * moves later.
 */
#include "ui/character/FaceBalloon.h"

#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

namespace {

// Null without the mask or his picture.
engine::Sprite* createFace(int characterId) {
    constexpr float kScale = 0.8f;
    engine::Sprite* const masked =
        CCMask::createFromMiddle("quest_serif_character_mask.png",
                                 UtilityForCharacter::getCharacterSpeechFilename(characterId));
    if (masked) {
        masked->setScale(kScale);
    }
    return masked;
}

}  // namespace

FaceBalloon* FaceBalloon::create(int64_t characterId, Side side) {
    return engine::make<FaceBalloon>(characterId, side);
}

bool FaceBalloon::init(int64_t characterId, Side side) {
    m_player = UtilityForLayout::safeCreateForSSPlayer(
        side == Side::Right ? "quest_serif_common_r.ssd" : "quest_serif_common_l.ssd");
    addChild(m_player, BALLOON);
    LTSSPartState window;
    // Both sides ask for the same part, so each of the two animations needs one of this name.
    m_player->getPartState(window, "character_r2");
    // Without a face the balloon still comes.
    if (engine::Sprite* const face = createFace(static_cast<int>(characterId))) {
        face->setPosition({window.x, window.y});
        addChild(face, FACE);
    }
    return Node::init();
}
