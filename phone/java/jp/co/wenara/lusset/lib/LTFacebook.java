package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** Signs in and posts to the social network. */
final class LTFacebook {
    private static boolean isAuthorized;

    private LTFacebook() {}

    static void authorize() {
        isAuthorized = true;
        nativeAuthResult(0);
    }

    static boolean isAuthorize() {
        return isAuthorized;
    }

    static void clearAuthSession() {
        isAuthorized = false;
    }

    static void statusUpdate(String text) {
        Device.note("post", text);
    }

    static void statusUpdateWithMedia(String text, String path) {
        Device.note("post", text, path);
        nativePostPhotoResult(0);
    }

    private static native void nativeAuthResult(int result);

    private static native void nativePostPhotoResult(int result);
}
