package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Browser;
import jp.co.wenara.phone.Device;

/** Opens addresses outside the application. */
final class LTUrlSchemeDispatcherNotify {
    private LTUrlSchemeDispatcherNotify() {}

    static void execUrlScheme(String address) {
        Browser.open(address);
    }

    static void execOpenApplicationDetailsSettings() {
        Device.note("open", "settings");
    }
}
