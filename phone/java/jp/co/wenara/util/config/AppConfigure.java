package jp.co.wenara.util.config;

import java.util.Map;

/** What the application's Java side and its native side tell each other about accounts. */
public final class AppConfigure {
    private AppConfigure() {}

    public static native String getWebViewErrorTemplate();

    public static native String getUserId();

    public static native void callbackSnsAuthnication(
            String status, String kind, String token, String account);

    public static native void callbackMTIDLink(Map<String, String> result);
}
