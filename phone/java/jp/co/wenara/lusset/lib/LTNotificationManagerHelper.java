package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** Local and pushed notifications; the phone only writes them down. */
final class LTNotificationManagerHelper {
    private static boolean isAutoInit;

    private LTNotificationManagerHelper() {}

    static boolean initialize() {
        return true;
    }

    static void finalization() {}

    static void createNotificationChannel(String id, String name, int importance, boolean flag) {
        Device.note("channel", id, name);
    }

    static void deleteNotificationChannel(String id) {
        Device.note("channel removed", id);
    }

    static boolean isAutoInitEnabled() {
        return isAutoInit;
    }

    static void setAutoInitEnabled(boolean isEnabled) {
        isAutoInit = isEnabled;
    }

    static void registRemoteNotification() {
        nativeCallbackFuncForReceiveRegistRemoteNotification("sample-push-token");
    }

    static void registLocalNotification(
            long time, String identifier, String message, String title, String sound, long value) {
        Device.note("notification", identifier, time, message);
    }

    static void cancelLocalNotification(String identifier) {
        Device.note("notification cancelled", identifier);
    }

    private static native void nativeCallbackFuncForReceiveRegistRemoteNotification(String text);

    private static native void nativeCallbackFuncForReceiveRegistRemoteNotificationError(
            String text);

    private static native void nativeCallbackFuncForReceiveRemoteNotification(String text);

    private static native void nativeCallbackFuncForReceiveRemoteNotificationError(String text);

    private static native void nativeCallbackFuncForReceiveLocalNotification(
            String identifier, String text);
}
