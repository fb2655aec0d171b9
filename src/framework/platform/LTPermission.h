#pragma once

#include "framework/core/WeakPointer.h"

namespace lussetBase::Device {

// Hears the answers about a permission on the main thread.
class LTPermissionListener {
public:
    virtual ~LTPermissionListener() = default;

    // 0 means that it is granted.
    virtual void resultCheckPermission(int result) = 0;
    virtual void resultShouldShowRequestPermissionRationale(bool shouldShow) = 0;
    virtual void resultRequestPermission(bool isGranted) = 0;
};

// A permission that the player gives while the game runs. Without the Java side each question is
// answered as if it were granted, so that nobody waits.
class LTPermission {
public:
    static constexpr int kNotifications = 20;

    static LTPermission* getInstance();

    void checkPermission(int index);
    void shouldShowRequestPermissionRationale(int index);
    void requestPermission(int index);
    // Whether this system asks for the permission to notify at all.
    bool isNeedCheckNotificationPermission() const;

    WeakPointer<LTPermissionListener> listener;

private:
    void ask(const char* question, int index);
};

}  // namespace lussetBase::Device
