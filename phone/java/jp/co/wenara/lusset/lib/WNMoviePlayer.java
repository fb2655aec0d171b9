package jp.co.wenara.lusset.lib;

final class WNMoviePlayer {
    private WNMoviePlayer() {}

    static native void nativeCallbackMovieStarted();

    static native void nativeCallbackMovieFinished();
}
