package jp.co.wenara.lusset.lib.WebView;

final class LTWebView {
    private LTWebView() {}

    /** True when the native side takes care of the address itself. */
    static native boolean nativeCallbackFuncForWebViewShouldStartLoadWithRequest(
            String address, int view);

    static native void nativeCallbackFuncForWebViewDidFinishLoad();

    static native void nativeCallbackFuncForWebViewDidFailLoadWithError(String message);
}
