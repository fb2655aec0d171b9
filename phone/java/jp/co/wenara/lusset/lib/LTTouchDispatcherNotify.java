package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** Lets the application ignore the player's fingers for a while. */
final class LTTouchDispatcherNotify {
    private LTTouchDispatcherNotify() {}

    static void setUserInteractionEnabled(boolean isEnabled, int tag) {
        Device.set("touch", isEnabled ? "yes" : "no");
    }
}
