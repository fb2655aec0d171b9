/*
 * Forwards a key and its value to the Java crash report helper, with no state kept here.
 */
#include "framework/platform/FirebaseCrashlyticsHelper.h"

#include "engine/JavaClass.h"

namespace {

const engine::JavaClass g_crashlytics("jp/co/wenara/util/FirebaseCrashlyticsAndroidHelper");

}  // namespace

void FirebaseCrashlyticsHelper::setCustomKey(const char* key, const char* value) {
    g_crashlytics.call("setCustomKey", key, value);
}
