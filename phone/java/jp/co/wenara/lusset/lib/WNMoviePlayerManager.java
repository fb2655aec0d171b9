package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** The view that plays movies. This phone has no screen for them: each is over at once. */
final class WNMoviePlayerManager {
    private static String movie;

    private WNMoviePlayerManager() {}

    static boolean setFile(String path) {
        movie = path;
        return true;
    }

    static boolean setUri(String address) {
        movie = address;
        return true;
    }

    static boolean setRect(float x, float y, float width, float height) {
        Device.note("movie at", x, y, width, height);
        return true;
    }

    static boolean play() {
        if (movie == null) {
            return false;
        }
        Device.note("movie", movie);
        WNMoviePlayer.nativeCallbackMovieStarted();
        WNMoviePlayer.nativeCallbackMovieFinished();
        return true;
    }

    static boolean stop() {
        return true;
    }

    static boolean pause() {
        return true;
    }

    static boolean isPaused() {
        return false;
    }

    static boolean isPlaying() {
        return false;
    }

    static void onSuspend() {}

    static void onResume() {}
}
