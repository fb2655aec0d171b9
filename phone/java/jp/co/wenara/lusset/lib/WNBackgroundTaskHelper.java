package jp.co.wenara.lusset.lib;

/** Runs each piece of the application's work on a thread of its own. */
final class WNBackgroundTaskHelper {
    private WNBackgroundTaskHelper() {}

    static boolean initialize() {
        return true;
    }

    static void finalization() {}

    static boolean start(String task) {
        Thread thread =
                new Thread(
                        () -> {
                            nativeCallbackFuncForTask(task);
                            nativeCallbackFuncForFinish(task);
                        });
        thread.setDaemon(true);
        thread.start();
        return true;
    }

    private static native void nativeCallbackFuncForTask(String task);

    private static native void nativeCallbackFuncForFinish(String task);
}
