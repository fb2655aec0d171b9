#pragma once

#include "resources/HeldResources.h"
#include "tests/kit/DeviceStorage.h"

// The made-up resources on the current device, as after a whole download. Attached is what the game
// keeps so all the time; screens hold the rest themselves.
class DeliveredResources {
public:
    DeliveredResources();
    ~DeliveredResources();

private:
    HeldResources m_common;
};

// The same on a fresh device, for tests without a phone.
class SampleResources {
public:
    SampleResources();
    ~SampleResources();

private:
    DeviceStorage m_device;
    std::optional<DeliveredResources> m_delivered;
};
