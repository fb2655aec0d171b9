package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** Posts to the microblogging service; every sign-in step succeeds. */
final class LTTwitterHelper {
    private static final String VERIFIER = "0000000";

    private LTTwitterHelper() {}

    static boolean initialize() {
        return true;
    }

    static void finalization() {}

    static void refreshAuthorization() {}

    static void setConsumerKey(String key, String secret) {}

    static void getOAuthRequestToken(String callbackAddress) {
        nativegotOAuthRequestToken("request", "secret", callbackAddress);
    }

    static void getOAuthAccessToken(String token, String secret, String verifier) {
        nativegotOAuthAccessToken("access", "secret");
    }

    static void setAccessToken(String token, String secret) {}

    static void updateStatus(String text) {
        Device.note("post", text);
        nativeupdatedStatus();
    }

    static void updateStatusWithMedia(String text, String path) {
        Device.note("post", text, path);
        nativeupdatedStatusWithMedia();
    }

    static String getVerifier() {
        return VERIFIER;
    }

    static void openAuthorizeURL(String address) {
        Device.note("open", address);
        nativegotOAuthVerifier(VERIFIER);
        nativecloseAuthorizeURL();
    }

    private static native void nativegotOAuthRequestToken(
            String token, String secret, String address);

    private static native void nativegotOAuthVerifier(String verifier);

    private static native void nativecloseAuthorizeURL();

    private static native void nativegotOAuthAccessToken(String token, String secret);

    private static native void nativeupdatedStatus();

    private static native void nativeupdatedStatusWithMedia();

    private static native void nativeonException(
            String message, int first, int second, String detail, boolean flag);
}
