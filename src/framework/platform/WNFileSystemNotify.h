#pragma once

#include <string>

#include "framework/core/WeakPointer.h"

namespace lussetApp::platform {

// Hears on the main thread that the watched path has changed.
class WNFileSystemNotifyEventListener {
public:
    static constexpr int kChanged = 1;

    virtual ~WNFileSystemNotifyEventListener() = default;
    virtual void fileSystemChanged(int kind) = 0;
};

// Watches one path below the documents folder.
class WNFileSystemNotify {
public:
    WNFileSystemNotify() = default;
    ~WNFileSystemNotify();
    WNFileSystemNotify(const WNFileSystemNotify&) = delete;
    WNFileSystemNotify& operator=(const WNFileSystemNotify&) = delete;

    void setEventListener(const WeakPointer<WNFileSystemNotifyEventListener>& listener) {
        m_listener = listener;
    }
    // False for a path that is not there, lies elsewhere or is watched by another object.
    bool setPath(const char* path);

    static void notify(const std::string& path);

private:
    void release();

    WeakPointer<WNFileSystemNotifyEventListener> m_listener;
    std::string m_path;
};

}  // namespace lussetApp::platform
