package jp.co.wenara.util;

import jp.co.wenara.phone.Device;

/** Tells how much of the screen the keyboard covers: the setting "keyboard", in pixels. */
public final class KeyboardHeightHelper {
    private static volatile boolean isObserved;

    private KeyboardHeightHelper() {}

    static void addObserver() {
        isObserved = true;
    }

    static void removeObserver() {
        isObserved = false;
    }

    /** The keyboard has come or gone. */
    public static void keyboardMoved(boolean isUp) {
        if (isObserved) {
            String height = isUp ? Device.get("keyboard", "0") : "0";
            nativeCallbackNotifyChangeScreenHeight(Float.parseFloat(height));
        }
    }

    private static native void nativeCallbackNotifyChangeScreenHeight(float height);
}
