package jp.co.wenara.lusset.lib;

final class LTUpdate {
    private LTUpdate() {}

    static native void nativeCallbackFuncForCheckUpdate(int result);
}
