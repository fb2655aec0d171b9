package jp.co.wenara.util;

import jp.co.wenara.phone.Device;

final class FirebaseCrashlyticsAndroidHelper {
    private FirebaseCrashlyticsAndroidHelper() {}

    static void setCustomKey(String key, String value) {
        Device.note("crash key", key, value);
    }
}
