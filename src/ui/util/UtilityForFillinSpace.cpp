/*
 * Loads the filler pictures and puts a dark or a not dark set of them around the game through the
 * shared border.
 */
#include "ui/util/UtilityForFillinSpace.h"

#include "framework/platform/LTBorder.h"
#include "resources/ResourceController.h"
#include "text/common.h"

void UtilityForFillinSpace::setFillinSpaceImage(bool isDark) {
    using namespace rzresource::common;
    HeldResources& resources = ResourceController::getInstance().forGood;
    resources.add(RESOURCE_FILLER_FILE);
    resources.loadNow();
    lussetBase::LTBorder* border = lussetBase::LTBorder::shared();
    // The choice concerns top and bottom only; left and right are the same for both values.
    border->setImages(
        isDark ? COMMON_FILLINSPACE_TOP_FILENAME : COMMON_FILLINSPACE_NO_DARK_TOP_FILENAME,
        isDark ? COMMON_FILLINSPACE_BOTTOM_FILENAME : COMMON_FILLINSPACE_NO_DARK_BOTTOM_FILENAME,
        COMMON_FILLINSPACE_LEFT_FILENAME, COMMON_FILLINSPACE_RIGHT_FILENAME);
    border->reloadTextures();
    border->registerDraw();
}
