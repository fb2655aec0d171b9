package jp.co.wenara.util.analytics;

import jp.co.wenara.phone.Device;

/** The attribution kit; this phone only writes down what it is told. */
final class AttributionHelper {
    private AttributionHelper() {}

    static void start(String appToken, String appSecret) {
        Device.note("attribution", "start");
    }

    static void pause() {
        Device.note("attribution", "pause");
    }

    static void resume() {
        Device.note("attribution", "resume");
    }

    static void trackEvent(String token) {
        Device.note("attribution event", token);
    }

    static void trackRevenue(String token, double amount, String currency) {
        Device.note("attribution event", token, amount, currency);
    }

    static void addSessionParameter(String name, String value) {
        Device.note("attribution parameter", name, value);
    }

    static String getDeviceId() {
        return "sample-attribution-id";
    }

    static void requestAdvertisingId() {
        nativeAdvertisingId(Device.get("advertising id", "00000000-0000-0000-0000-000000000000"));
    }

    private static native void nativeAdvertisingId(String id);
}
