#pragma once

#include <cstdint>

namespace lussetBase::Device {

class DeviceControl {
public:
    // Java decides what the two values mean. Fails when the phone can't.
    static int32_t vibrate(int first, int second);
};

}  // namespace lussetBase::Device
