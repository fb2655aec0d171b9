package jp.co.wenara.util.realtimedatabase;

import java.io.IOException;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URI;
import java.nio.charset.StandardCharsets;
import java.util.UUID;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;
import jp.co.wenara.phone.Device;

/**
 * The realtime database, which several phones share by way of the stand-in server. The setting
 * "realtime" keeps this phone "offline", refuses ("refuse") to sign it in, or answers neither that nor
 * a post as long as it is "silent".
 */
final class RealtimeDatabaseHelper {
    private static final int TIMEOUT = 30_000;
    private static final int PAUSE = 200;
    private static final String client = UUID.randomUUID().toString();
    private static final ExecutorService writer = Executors.newSingleThreadExecutor(
            work -> {
                Thread thread = new Thread(work, "database");
                thread.setDaemon(true);
                return thread;
            });

    private static volatile String url = "";
    private static volatile boolean isSignedIn;
    private static volatile Observer observer;

    private RealtimeDatabaseHelper() {}

    static void initialize() {}

    static void setDatabaseURL(String url) {
        RealtimeDatabaseHelper.url = url.isEmpty() ? Device.get("database", "") : url;
    }

    static void signInWithCustomToken(String token) {
        writer.execute(
                () -> {
                    awaitVoice();
                    isSignedIn = !token.isEmpty() && !is("refuse");
                    nativeCallbackFinishSignIn();
                });
    }

    static boolean isSignedIn() {
        return isSignedIn;
    }

    /** An old kind of account had one; those that tokens sign in have none. */
    static String getCurrentUserEmail() {
        return "";
    }

    static void signOut() {
        isSignedIn = false;
    }

    static void addObserver(String path) {
        removeObserver();
        observer = new Observer(path);
        observer.start();
    }

    static void removeObserver() {
        observer = null;
    }

    static void post(String json) {
        Observer observed = observer;
        writer.execute(
                () -> {
                    awaitVoice();
                    boolean isPosted =
                            observed != null && send("POST", observed.address, json) != null;
                    nativeCallbackFinishPost(isPosted);
                });
    }

    static void postNumber(String key, long number) {
        Observer observed = observer;
        writer.execute(
                () -> {
                    awaitVoice();
                    String address =
                            observed == null ? null : observed.address + "?key=" + key;
                    nativeCallbackFinishPost(
                            address != null
                                    && send("PUT", address, Long.toString(number)) != null);
                });
    }

    static void deleteMessage(String key) {
        Observer observed = observer;
        writer.execute(
                () -> {
                    boolean isDeleted =
                            observed != null
                                    && send("DELETE", observed.address + "?key=" + key, "") != null;
                    nativeCallbackFinishDeleteMessage(isDeleted);
                });
    }

    static void setOnDisconnect(String path, String json) {
        String address = url + "/" + path + "?client=" + client;
        writer.execute(() -> send("PUT", address, json));
    }

    static void cancelOnDisconnect() {
        String address = url + "/none/none/none?client=" + client;
        writer.execute(() -> send("PUT", address, ""));
    }

    private static boolean is(String mood) {
        return Device.get("realtime", "well").equals(mood);
    }

    private static void awaitVoice() {
        while (is("silent")) {
            pause();
        }
    }

    private static void pause() {
        try {
            Thread.sleep(PAUSE);
        } catch (InterruptedException ended) {
            Thread.currentThread().interrupt();
        }
    }

    /** The answer, or null. */
    private static String send(String method, String address, String json) {
        if (is("offline")) {
            return null;
        }
        try {
            HttpURLConnection connection =
                    (HttpURLConnection) URI.create(address).toURL().openConnection();
            connection.setRequestMethod(method);
            connection.setConnectTimeout(TIMEOUT);
            connection.setReadTimeout(TIMEOUT);
            if (!method.equals("GET")) {
                byte[] text = json.getBytes(StandardCharsets.UTF_8);
                connection.setDoOutput(true);
                // Or it would send a line of a chat again when the connection breaks.
                connection.setFixedLengthStreamingMode(text.length);
                try (OutputStream body = connection.getOutputStream()) {
                    body.write(text);
                }
            }
            return new String(connection.getInputStream().readAllBytes(), StandardCharsets.UTF_8);
        } catch (IOException | IllegalArgumentException fault) {
            return null;
        }
    }

    /** Asks for each change of a path until another one takes its place. */
    private static final class Observer extends Thread {
        private final String address;

        Observer(String path) {
            super("observer");
            setDaemon(true);
            address = url + "/" + path;
        }

        @Override
        public void run() {
            String version = "-1";
            while (observer == this) {
                String answer =
                        send("GET", address + "?after=" + version + "&client=" + client, "");
                int end = answer == null ? -1 : answer.indexOf('\n');
                if (end < 0) {
                    pause();
                } else if (observer == this && !answer.substring(0, end).equals(version)) {
                    version = answer.substring(0, end);
                    nativeCallbackNotify(answer.substring(end + 1));
                }
            }
        }
    }

    private static native void nativeCallbackFinishSignIn();

    private static native void nativeCallbackNotify(String json);

    private static native void nativeCallbackFinishPost(boolean isPosted);

    private static native void nativeCallbackFinishDeleteMessage(boolean isDeleted);

    private static native void nativeCallbackChangeOnlineStatus(boolean isOnline);
}
