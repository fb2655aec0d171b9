package jp.co.wenara.phone;

import java.io.IOException;
import java.net.HttpURLConnection;
import java.net.URI;
import java.net.URLDecoder;
import java.nio.charset.StandardCharsets;
import java.util.HashMap;
import java.util.Map;
import jp.co.wenara.util.config.AppConfigure;

/** The phone's browser. Some pages lead back into the game. */
public final class Browser {
    private static volatile String address = "";

    private Browser() {}

    /** What an application wants to be shown. Tokens stay out of the record. */
    public static void open(String wanted) {
        address = wanted;
        Device.note("open", wanted.replaceAll("([?&]token=)[^&]*", "$1…"));
    }

    /** Looks at the page that was opened last, and says where it has led. */
    static String browse() throws IOException {
        if (address.isEmpty()) {
            return "";
        }
        HttpURLConnection page =
                (HttpURLConnection) URI.create(address).toURL().openConnection();
        page.setInstanceFollowRedirects(false);
        String next = page.getHeaderField("Location");
        page.disconnect();
        if (next == null || !next.startsWith("korvel://")) {
            return "";
        }
        Map<String, String> values = new HashMap<>();
        String query = next.substring(next.indexOf('?') + 1);
        for (String part : query.split("&")) {
            String[] pair = part.split("=", 2);
            String value = pair.length > 1 ? pair[1] : "";
            values.put(pair[0], URLDecoder.decode(value, StandardCharsets.UTF_8));
        }
        if (next.startsWith("korvel://link?")) {
            AppConfigure.callbackMTIDLink(values);
        } else {
            AppConfigure.callbackSnsAuthnication(
                    values.getOrDefault("code", ""),
                    values.getOrDefault("operation", ""),
                    values.getOrDefault("token", ""),
                    values.getOrDefault("data", ""));
        }
        return next.substring(0, next.indexOf('?'));
    }
}
