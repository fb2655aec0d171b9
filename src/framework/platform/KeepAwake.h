#pragma once

#include "framework/platform/AppBridge.h"

// Keeps the phone's screen lit for as long as one of them lives. Main thread only.
class KeepAwake {
public:
    KeepAwake() {
        if (s_count++ == 0) {
            setDeviceSleep(false);
        }
    }
    ~KeepAwake() {
        if (--s_count == 0) {
            setDeviceSleep(true);
        }
    }
    KeepAwake(const KeepAwake&) = delete;
    KeepAwake& operator=(const KeepAwake&) = delete;

private:
    static inline int s_count = 0;
};
