#pragma once

#include <map>
#include <string>

#include "framework/core/WeakPointer.h"

// Java performs the sign-ins of the account screens. The screen that waits for one puts itself here
// and gets the result on the main thread; it is forgotten when it goes away.

class SnsMobileDataMigrationListener {
public:
    virtual ~SnsMobileDataMigrationListener() = default;
    // The code "200" means success; operation 1 is an authentication.
    virtual void onCallBack(const char* code, int operation, const char* token,
                            const char* account) = 0;
};

class SnsMobileDataMigration {
public:
    static inline WeakPointer<SnsMobileDataMigrationListener> listener;
};

class DeepLinkEventListener {
public:
    virtual ~DeepLinkEventListener() = default;
    virtual void onCallBack(const std::map<std::string, std::string>& parameters) = 0;
};

class MTIDLinkResultChecker {
public:
    static inline WeakPointer<DeepLinkEventListener> listener;
};
