package jp.co.wenara.lusset.lib;

/** Reports where the phone is: always in the same place. */
final class LTGeoLocationHeloper {
    private static final double LATITUDE = 35.68;
    private static final double LONGITUDE = 139.77;
    private static final float ACCURACY = 10;

    private LTGeoLocationHeloper() {}

    static boolean initialize() {
        return true;
    }

    static boolean isAvailable() {
        return true;
    }

    static boolean isGpsUsable() {
        return true;
    }

    static boolean isNetUsable() {
        return true;
    }

    static boolean start() {
        lockationChangedKallBacqk(LATITUDE, LONGITUDE, ACCURACY);
        return true;
    }

    static boolean stop() {
        return true;
    }

    static boolean pause() {
        return true;
    }

    private static native void lockationChangedKallBacqk(
            double latitude, double longitude, float accuracy);

    private static native void providerDisabledKallBacqk();

    private static native void providerEnabledKallBacqk();

    private static native void statusChangedKallBacqk();
}
