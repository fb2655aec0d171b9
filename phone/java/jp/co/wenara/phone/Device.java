package jp.co.wenara.phone;

import java.util.Map;
import java.util.Queue;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.ConcurrentLinkedQueue;

/**
 * The phone around the application: settings that a player or a test chose, and a record of what
 * the application asked the phone to do.
 */
public final class Device {
    private static final Map<String, String> settings = new ConcurrentHashMap<>();
    private static final Queue<String> record = new ConcurrentLinkedQueue<>();

    private Device() {}

    public static void set(String name, String value) {
        settings.put(name, value);
    }

    public static String get(String name, String standard) {
        return settings.getOrDefault(name, standard);
    }

    public static void remove(String name) {
        settings.remove(name);
    }

    /** Adds a line such as "toast: Saved". */
    public static void note(String kind, Object... details) {
        StringBuilder line = new StringBuilder(kind).append(':');
        for (Object detail : details) {
            line.append(' ').append(detail);
        }
        record.add(line.toString());
    }

    /** The oldest line that was not taken yet, or null. */
    static String takeLine() {
        return record.poll();
    }
}
