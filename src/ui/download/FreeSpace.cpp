/*
 * Asks the platform for the free storage in megabytes and puts that figure into the text for the
 * player.
 */
#include "ui/download/FreeSpace.h"

#include "framework/core/TextFormat.h"
#include "framework/platform/LTAppPlatform.h"
#include "text/initialize.h"

int64_t FreeSpace::megabytes() {
    constexpr uint32_t kStorage = 0x80000000;
    return lussetBase::LTAppPlatform::instance()->getDiskFreeSpace(
        kStorage, lussetBase::LTAppPlatform::SIZE_UNIT_MB);
}

std::string FreeSpace::text() {
    return formatText(rzresource::initialize::DEVICE_FREE_SIZE.get(), megabytes());
}
