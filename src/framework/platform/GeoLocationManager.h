#pragma once

#include <cstdint>

#include "framework/core/WeakPointer.h"

namespace lussetBase::Device::Location {

struct tagLOCATION_INFO_T {
    double latitude = 0;
    double longitude = 0;
    float accuracy = 0;
};

enum LOCATION_EVENT : uint32_t {
    LOCATION_CHANGED = 1,
    LOCATION_STATUS_CHANGED = 2,
    LOCATION_UNAVAILABLE = 0x80000001,
};

// Hears on the main thread where the phone is. Only a change of place comes with locations.
class LocationListener {
public:
    virtual ~LocationListener() = default;
    virtual void locationEvent(LOCATION_EVENT event, const tagLOCATION_INFO_T* current,
                               const tagLOCATION_INFO_T* previous) = 0;
};

class GeoLocationManager {
public:
    // Null before initialize() and after dispose().
    static GeoLocationManager* m_pSelf;

    static int32_t initialize();
    static int32_t dispose();

    bool isAvailable() const;
    // 1: by satellites and network, 2: with less; a failure when there is nothing.
    int32_t getStatus() const;
    int32_t start();
    int32_t stop();
    int32_t pause();

    void report(const tagLOCATION_INFO_T& location);
    void report(LOCATION_EVENT event);

    WeakPointer<LocationListener> listener;

private:
    tagLOCATION_INFO_T m_last;
};

}  // namespace lussetBase::Device::Location
