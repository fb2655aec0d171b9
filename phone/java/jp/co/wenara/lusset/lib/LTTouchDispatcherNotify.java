package jp.co.wenara.lusset.lib;

/** Hears of every screen that begins; it says "no" and wants the player's fingers all the same. */
final class LTTouchDispatcherNotify {
    private LTTouchDispatcherNotify() {}

    static void setUserInteractionEnabled(boolean isEnabled, int tag) {}
}
