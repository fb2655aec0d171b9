package jp.co.wenara.korvel.lib.texttospeech;

import jp.co.wenara.phone.Device;

/** This phone has no voice; it notes what it would say. */
final class TextToSpeechManagerHelper {
    private TextToSpeechManagerHelper() {}

    static boolean initialize() {
        return !Device.get("voice", "").equals("missing");
    }

    static void finalization() {
        Device.note("voice", "ended");
    }

    static void say(String text) {
        Device.note("say", text);
    }
}
