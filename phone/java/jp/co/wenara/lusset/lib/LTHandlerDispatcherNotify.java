package jp.co.wenara.lusset.lib;

import jp.co.wenara.engine.GameActivity;

/** Where the native side posts its callbacks from any thread. */
final class LTHandlerDispatcherNotify {
    private LTHandlerDispatcherNotify() {}

    static void handlerPost(long function, long argument, int count) {
        GameActivity.queueEvent(
                () -> LTHandler.nativeCallbackFuncForHandlerPost(function, argument));
    }
}
