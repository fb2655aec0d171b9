#include "framework/platform/DeviceControl.h"

#include "engine/JavaClass.h"
#include "framework/core/ResultCode.h"

namespace lussetBase::Device {

namespace {

const engine::JavaClass g_helper(JAVA_PACKAGE "LTJNIHelper");

}  // namespace

int32_t DeviceControl::vibrate(int first, int second) {
    return g_helper.call("vibrate", first, second) ? LT_SUCCESS : LT_FAILURE;
}

}  // namespace lussetBase::Device
