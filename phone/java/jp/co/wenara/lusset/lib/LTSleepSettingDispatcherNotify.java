package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

final class LTSleepSettingDispatcherNotify {
    private LTSleepSettingDispatcherNotify() {}

    static void setDeviceSleep(boolean maySleep) {
        Device.set("sleep", maySleep ? "yes" : "no");
    }
}
