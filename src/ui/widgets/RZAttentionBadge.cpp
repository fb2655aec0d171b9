/*
 * Shows a count as a number on the badge picture, and rebuilds the number from nothing at each
 * update. The number and the plus sign are children placed relative to the badge, so they move
 * with it and have to be given its opacity.
 */
#include "ui/widgets/RZAttentionBadge.h"

#include "data/tutorial/TutorialProgress.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/attention_badge.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::attention_badge;

namespace {

constexpr int kMostShown = 99;

}  // namespace

RZAttentionBadge* RZAttentionBadge::create(int count) {
    return engine::make<RZAttentionBadge>(count);
}

bool RZAttentionBadge::init(int count) {
    // The picture has to be loaded before updateNumber, which places the number by the badge's
    // content size.
    if (count <= 0 || !initWithFile(COMMON_ATTENSION.getFilename())) {
        return false;
    }
    updateNumber(count);
    setVisible(!TutorialProgress::isInTutorial());
    return true;
}

void RZAttentionBadge::updateNumber(int count) {
    removeAllChildren();
    // A count of zero takes the number away but leaves the badge's own picture as it is.
    if (count <= 0) {
        return;
    }
    // The layouts place badge and number on the screen; the badge itself may stand anywhere.
    const engine::Point origin =
        COMMON_ATTENSION.getCenterPoint() - UtilityForKorvel::getNodeCenter(getContentSize());
    // A count of 7 shows "7"; 150 shows "99" and gets the plus sign below.
    RZLabelAtlas* number = RZLabelAtlas::create(std::to_string(std::min(count, kMostShown)),
                                                RZLabelAtlas::FONT_TYPE_NUMBER_14);
    number->setAnchorPoint({0.5f, 0.5f});
    number->setPosition(ONEDIGIT_OF_ONEDIGIT.getRelativeCoordinateCenterPoint(origin));
    addChild(number);
    if (count > kMostShown) {
        addChild(UtilityForLayout::createSpriteFromRZLayout(COMMON_ATTENTION_PLUS, origin));
    }
    // The children are new and don't know of an earlier fade.
    UtilityForKorvel::setOpacityRecursive(this, getOpacity());
}

void RZAttentionBadge::setOpacity(uint8_t opacity) {
    Sprite::setOpacity(opacity);
    UtilityForKorvel::setOpacityRecursive(this, opacity);
}
