/*
 * Chooses between a plain picture and a nine-slice frame for a background.
 */
#include "ui/util/Ground.h"

#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"

engine::Node* createGround(const std::string& fileName, const engine::Size& size) {
    engine::Sprite* const picture = UtilityForLayout::safeCreateForCCSprite(fileName);
    const engine::Size& own = picture->getContentSize();
    const bool isSmaller = own.width < size.width || own.height < size.height;
    // One side too small is enough to stretch. A picture large enough keeps its own size, as does
    // one without a frame.
    engine::NineSlice* const frame = isSmaller ? engine::NineSlice::create(fileName) : nullptr;
    if (!frame) {
        return picture;
    }
    frame->setContentSize(size);
    return frame;
}
