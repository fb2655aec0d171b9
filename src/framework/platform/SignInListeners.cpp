/*
 * Keeps one listener for each kind of sign-in; a listener that is destroyed empties its place,
 * unless another has taken it since.
 */
#include "framework/platform/SignInListeners.h"

SnsMobileDataMigrationListener* SnsMobileDataMigration::listener = nullptr;
DeepLinkEventListener* MTIDLinkResultChecker::listener = nullptr;

SnsMobileDataMigrationListener::~SnsMobileDataMigrationListener() {
    if (SnsMobileDataMigration::listener == this) {
        SnsMobileDataMigration::listener = nullptr;
    }
}

DeepLinkEventListener::~DeepLinkEventListener() {
    if (MTIDLinkResultChecker::listener == this) {
        MTIDLinkResultChecker::listener = nullptr;
    }
}
