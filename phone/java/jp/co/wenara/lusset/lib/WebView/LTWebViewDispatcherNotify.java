package jp.co.wenara.lusset.lib.WebView;

import jp.co.wenara.phone.Device;

/** Web pages over the game. This phone shows none; each counts as loaded at once. */
final class LTWebViewDispatcherNotify {
    private LTWebViewDispatcherNotify() {}

    static boolean addWebView(
            int x, int y, int width, int height, String address, int a, int b, int c, boolean flag,
            String first, String second) {
        load(address, a);
        return true;
    }

    static boolean addWebView(
            int x, int y, int width, int height, String address, String[] keys, String[] values,
            int a, int b, int c, boolean flag, String first, String second) {
        load(address, a);
        return true;
    }

    static boolean addWebView(
            int x, int y, int width, int height, String page, String address, int a, int b, int c,
            boolean flag, String first, String second) {
        load(address, a);
        return true;
    }

    static void requestWebView(String address, int view, boolean flag, String first, String second) {
        load(address, view);
    }

    static void requestWebView(
            String address, String[] keys, String[] values, int view, boolean flag, String first,
            String second) {
        load(address, view);
    }

    static void requestWebView(
            String page, String address, int view, boolean flag, String first, String second) {
        load(address, view);
    }

    static void removeWebView(int view) {}

    static void enableWebView(boolean isEnabled, int view) {}

    static void enableCache(boolean isEnabled, int view) {}

    static void enableCookie(boolean isEnabled, int view) {}

    static void clearCache(int view) {}

    static void clearCookie(int view) {}

    static void bouncesWebView(boolean isBouncing, int view) {}

    static void setRectWebView(int x, int y, int width, int height, int view) {
        Device.note("web view at", x, y, width, height);
    }

    static void setOrderWebView(int order, int view) {}

    static void reloadWebView(int view) {}

    static void executeJsInWebView(String script, int view) {}

    private static void load(String address, int view) {
        if (!LTWebView.nativeCallbackFuncForWebViewShouldStartLoadWithRequest(address, view)) {
            Device.note("web page", address);
            LTWebView.nativeCallbackFuncForWebViewDidFinishLoad();
        }
    }
}
