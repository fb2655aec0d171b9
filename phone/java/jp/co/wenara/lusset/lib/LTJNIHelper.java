package jp.co.wenara.lusset.lib;

import android.app.Activity;
import jp.co.wenara.phone.Device;

/** Starts the native framework and answers its questions about the device. */
public final class LTJNIHelper {
    private static Activity activity;

    private LTJNIHelper() {}

    public static native int initNativeContext(Activity activity);

    public static native int initNativeContextDisableSound(Activity activity);

    public static native void abort();

    public static native void enterAudioSilentMode();

    public static native void leaveAudioSilentMode();

    static void setContext(Activity activity) {
        LTJNIHelper.activity = activity;
    }

    static Activity getActivity() {
        return activity;
    }

    static void vibrate(int first, int second) {
        Device.note("vibrate", first, second);
    }

    static float getAudioMasterVolume() {
        return 1;
    }

    static int getAudioOutputDevice() {
        return 0;
    }

    static boolean isAudioSilentMode() {
        return Device.get("silent", "no").equals("yes");
    }

    static boolean isSoundStateRecieverMapped() {
        return true;
    }

    static int getAudioSampleRate() {
        return -1;
    }

    static int getAudioSampleBufSize() {
        return -1;
    }
}
