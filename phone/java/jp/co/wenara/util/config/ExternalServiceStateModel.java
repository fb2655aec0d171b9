package jp.co.wenara.util.config;

import android.content.Context;
import jp.co.wenara.phone.Device;

/** Switches for the services of others. */
final class ExternalServiceStateModel {
    private ExternalServiceStateModel() {}

    static boolean getState(String name, Context context) {
        return Device.get("service " + name, "on").equals("on");
    }

    static void setState(String name, boolean isOn, Context context) {
        Device.set("service " + name, isOn ? "on" : "off");
    }
}
