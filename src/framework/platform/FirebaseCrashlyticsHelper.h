#pragma once

class FirebaseCrashlyticsHelper {
public:
    // Adds the pair to every later crash report.
    static void setCustomKey(const char* key, const char* value);
};
