#pragma once

#include "tests/kit/DeviceStorage.h"

// The made-up resources on a fresh device, attached as the game attaches them.
class SampleResources {
public:
    SampleResources();
    ~SampleResources();

private:
    DeviceStorage m_device;
};
