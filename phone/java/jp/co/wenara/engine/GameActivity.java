package jp.co.wenara.engine;

import android.app.Activity;
import android.content.Context;
import java.io.File;
import java.util.Queue;
import java.util.concurrent.ConcurrentLinkedQueue;
import jp.co.wenara.lusset.lib.LTJNIHelper;
import jp.co.wenara.phone.Device;

/** The game's activity. The phone calls its methods on the thread that draws. */
public final class GameActivity extends Activity {
    private static GameActivity current;

    private final Queue<Runnable> events = new ConcurrentLinkedQueue<>();

    private boolean isPaused;

    private boolean hasEnded;

    private GameActivity(File files, File assets) {
        super(files, assets);
    }

    public static Context getContext() {
        return current;
    }

    /** As "ja" or "fr". */
    static String getLanguage() {
        return Device.get("language", "ja");
    }

    /** The player leaves the game. */
    static void end() {
        current.hasEnded = true;
    }

    static boolean hasEnded() {
        return current.hasEnded;
    }

    /** The player comes back. */
    static void reopen() {
        current.hasEnded = false;
    }

    /** Runs the event on the drawing thread, before the next frame. */
    public static void queueEvent(Runnable event) {
        current.events.add(event);
    }

    static int create(String library, String files, String assets, boolean hasSound) {
        System.load(library);
        current = new GameActivity(new File(files), new File(assets));
        return hasSound
                ? LTJNIHelper.initNativeContext(current)
                : LTJNIHelper.initNativeContextDisableSound(current);
    }

    static void surfaceCreated(int width, int height) {
        GameRenderer.nativeInit(width, height);
    }

    /** Whether there is a new picture to show. */
    static boolean drawFrame() {
        // Events that come up meanwhile wait for the next frame.
        for (int left = current.events.size(); left > 0; --left) {
            current.events.remove().run();
        }
        return !current.isPaused && GameRenderer.nativeRender();
    }

    static void touchBegan(int id, float x, float y) {
        GameRenderer.nativeTouchBegan(id, x, y);
    }

    static void touchMoved(int id, float x, float y) {
        GameRenderer.nativeTouchMoved(id, x, y);
    }

    static void touchEnded(int id, float x, float y) {
        GameRenderer.nativeTouchEnded(id, x, y);
    }

    static void touchCancelled(int id, float x, float y) {
        GameRenderer.nativeTouchCancelled(id, x, y);
    }

    static void backKey() {
        GameRenderer.nativeBackKey();
    }

    static void pause() {
        current.isPaused = true;
        GameRenderer.nativePause();
    }

    static void resume() {
        current.isPaused = false;
        GameRenderer.nativeResume();
    }
}
