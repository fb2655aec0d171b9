package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** Permissions that the player gives at run time: granted, unless "permission" says "denied". */
final class LTPermissionHelper {
    private static final int GRANTED = 0;
    private static final int DENIED = -1;

    private LTPermissionHelper() {}

    static void checkPermission(int index) {
        nativeCheckPermission(isGranted() ? GRANTED : DENIED);
    }

    static void shouldShowRequestPermissionRationale(int index) {
        nativeShouldShowRequestPermissionRationale(false);
    }

    static void requestPermission(int index) {
        nativePermissionResult(isGranted());
    }

    static boolean isNeedCheckNotificationPermission() {
        return Device.get("asks to notify", "yes").equals("yes");
    }

    private static boolean isGranted() {
        return Device.get("permission", "granted").equals("granted");
    }

    private static native void nativeCheckPermission(int result);

    private static native void nativeShouldShowRequestPermissionRationale(boolean shouldShow);

    private static native void nativePermissionResult(boolean isGranted);
}
