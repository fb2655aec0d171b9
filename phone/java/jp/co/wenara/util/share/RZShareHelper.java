package jp.co.wenara.util.share;

import jp.co.wenara.phone.Device;

final class RZShareHelper {
    private RZShareHelper() {}

    static void openShareWindow(String message, String link) {
        Device.note("share", message, link);
    }

    static void openShareWindowWithImage(String message, String link, String image) {
        Device.note("share", message, link, image);
    }
}
