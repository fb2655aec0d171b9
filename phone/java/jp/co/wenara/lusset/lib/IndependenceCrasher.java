package jp.co.wenara.lusset.lib;

import jp.co.wenara.engine.GameActivity;

/** Lets the native side end the application with a message. */
final class IndependenceCrasher {
    private IndependenceCrasher() {}

    static void crash(String message) {
        GameActivity.queueEvent(
                () -> {
                    throw new IndependenceException(message);
                });
    }
}
