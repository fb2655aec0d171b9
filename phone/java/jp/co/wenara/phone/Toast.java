package jp.co.wenara.phone;

/** The short message that the window shows at present. */
public final class Toast {
    private static final long DURATION = 2_000_000;
    private static final long NOT_SEEN_YET = -1;

    private static String text;
    private static long end;

    private Toast() {}

    public static synchronized void show(String text) {
        Toast.text = text;
        end = NOT_SEEN_YET;
    }

    /** Null when there is none. The phone's clock counts, in microseconds, from the first picture. */
    static synchronized String current(long now) {
        if (end == NOT_SEEN_YET) {
            end = now + DURATION;
        }
        if (now > end) {
            text = null;
        }
        return text;
    }
}
