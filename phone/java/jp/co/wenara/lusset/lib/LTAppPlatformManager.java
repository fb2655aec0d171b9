package jp.co.wenara.lusset.lib;

import java.io.File;
import jp.co.wenara.phone.Device;

/** What the application may know about the phone. */
final class LTAppPlatformManager {
    private static final String TRUST_STORE = "/etc/ssl/certs/ca-certificates.crt";

    private LTAppPlatformManager() {}

    static String getOsVersion() {
        return Device.get("os", "13");
    }

    static int getOsVersionCode() {
        return 33;
    }

    static String getModelName() {
        return Device.get("model", "Desktop");
    }

    static String getAndroidID() {
        return Device.get("id", "6b6f7276656c3031");
    }

    static String getVersionName() {
        return "15.2.0";
    }

    static String getVersionCode() {
        return "1";
    }

    static String getCountryCode() {
        return Device.get("country", "JP");
    }

    static String getCurrencyCode() {
        return Device.get("currency", "JPY");
    }

    static String getTrustStorePath() {
        return new File(TRUST_STORE).exists() ? TRUST_STORE : null;
    }

    static long getNativeHeapSize() {
        return getDalvikHeapTotalSize();
    }

    static long getNativeHeapAllocatedSize() {
        return getDalvikHeapAllocatedSize();
    }

    static long getNativeHeapFreeSize() {
        return getDalvikHeapFreeSize();
    }

    static long getDalvikHeapTotalSize() {
        return Runtime.getRuntime().totalMemory();
    }

    static long getDalvikHeapMaxSize() {
        return Runtime.getRuntime().maxMemory();
    }

    static long getDalvikHeapFreeSize() {
        return Runtime.getRuntime().freeMemory();
    }

    static long getDalvikHeapAllocatedSize() {
        return getDalvikHeapTotalSize() - getDalvikHeapFreeSize();
    }

    static long getDalvikPss() {
        return getDalvikHeapTotalSize();
    }

    static long getNativePss() {
        return getNativeHeapSize();
    }

    static long getOtherPss() {
        return 0;
    }

    static long getTotalPss() {
        return getDalvikPss() + getNativePss();
    }

    static boolean isLowMemory() {
        return false;
    }

    static long getThreshold() {
        return 0;
    }

    static long getAvailMem() {
        return getDalvikHeapMaxSize() - getDalvikHeapAllocatedSize();
    }

    static long getDiskFreeSpaceInternal() {
        String chosen = Device.get("free space", "");
        return chosen.isEmpty()
                ? LTJNIHelper.getActivity().getFilesDir().getUsableSpace()
                : Long.parseLong(chosen);
    }

    static long getDiskFreeSpaceExternal() {
        return getDiskFreeSpaceInternal();
    }

    static float getBatteryLevel() {
        return 1;
    }

    static boolean isExternalPowerSupplyConnected() {
        return true;
    }
}
