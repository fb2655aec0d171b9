package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

final class LTClipboardDispatcherNotify {
    private LTClipboardDispatcherNotify() {}

    static void setStringToClipboard(String text) {
        Device.set("clipboard", text);
    }

    static String getStringFromClipboard() {
        return Device.get("clipboard", null);
    }
}
