package jp.co.wenara.engine;

/** The native side of the drawing surface. Positions are pixels from the top left corner. */
final class GameRenderer {
    private GameRenderer() {}

    /** Each time the surface was made anew. */
    static native void nativeInit(int width, int height);

    /** False when it was not yet time for a new picture. */
    static native boolean nativeRender();

    static native void nativeTouchBegan(int id, float x, float y);

    static native void nativeTouchMoved(int id, float x, float y);

    static native void nativeTouchEnded(int id, float x, float y);

    static native void nativeTouchCancelled(int id, float x, float y);

    static native void nativeBackKey();

    static native void nativePause();

    static native void nativeResume();
}
