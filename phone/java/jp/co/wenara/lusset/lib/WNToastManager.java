package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;
import jp.co.wenara.phone.Toast;

final class WNToastManager {
    private WNToastManager() {}

    static void showMessage(String text, int place, int duration) {
        Device.note("toast", text);
        Toast.show(text);
    }
}
