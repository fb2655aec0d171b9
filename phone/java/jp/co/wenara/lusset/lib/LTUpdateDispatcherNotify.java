package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** The store's page of the application. */
final class LTUpdateDispatcherNotify {
    private LTUpdateDispatcherNotify() {}

    static void checkUpdate(boolean flag, int code, String text) {
        LTUpdate.nativeCallbackFuncForCheckUpdate(0);
    }

    static void execUpdate(String link) {
        Device.note("open", link);
    }

    static void execReview(String link) {
        Device.note("open", link);
    }
}
