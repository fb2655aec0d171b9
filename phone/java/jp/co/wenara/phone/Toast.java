package jp.co.wenara.phone;

/** The short message that the window shows at present. */
public final class Toast {
    private static final long DURATION = 2_000_000_000L;

    private static String text;
    private static long end;

    private Toast() {}

    public static synchronized void show(String text) {
        Toast.text = text;
        end = System.nanoTime() + DURATION;
    }

    /** Null when there is none. */
    static synchronized String current() {
        if (text != null && System.nanoTime() > end) {
            text = null;
        }
        return text;
    }
}
