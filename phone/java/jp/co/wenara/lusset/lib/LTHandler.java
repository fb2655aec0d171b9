package jp.co.wenara.lusset.lib;

/** Brings a native callback back to the main thread. */
final class LTHandler {
    private LTHandler() {}

    static native void nativeCallbackFuncForHandlerPost(long function, long argument);
}
