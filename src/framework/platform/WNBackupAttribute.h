#pragma once

namespace lussetApp::platform {

// Keeps files out of the device's backup, which this platform can't.
class WNBackupAttribute {
public:
    static bool setSkipBackupAttributeAtPath(const char* path, bool skips) { return false; }
    static bool setSkipBackupAttributeOnDirectoryPath(const char* path, bool skips) {
        return false;
    }
};

}  // namespace lussetApp::platform
