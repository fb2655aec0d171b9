/*
 * Passes a vibration request with its two values to the Java helper and turns the outcome into
 * LT_SUCCESS or LT_FAILURE.
 */
#include "framework/platform/DeviceControl.h"

#include "engine/JavaClass.h"
#include "framework/core/ResultCode.h"

namespace lussetBase::Device {

namespace {

const engine::JavaClass g_device(JAVA_PACKAGE "LTJNIHelper");

}  // namespace

int32_t DeviceControl::vibrate(int first, int second) {
    return g_device.call("vibrate", first, second) ? LT_SUCCESS : LT_FAILURE;
}

}  // namespace lussetBase::Device
