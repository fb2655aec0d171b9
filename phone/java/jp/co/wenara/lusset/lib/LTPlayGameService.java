package jp.co.wenara.lusset.lib;

import jp.co.wenara.phone.Device;

/** The phone's game service. The setting "game service" lets a sign-in succeed. */
final class LTPlayGameService {
    private LTPlayGameService() {}

    static void postStartSignIn() {
        boolean isWilling = Device.get("game service", "no").equals("yes");
        native_ReportSignInState(isWilling, false);
        native_ReportSignInResult(isWilling, !isWilling);
    }

    static void postUnlockAchievement(String id) {
        Device.note("achievement", id);
    }

    static void showAchievement() {
        Device.note("open", "achievements");
    }

    private static native void native_ReportSignInState(boolean isSignedIn, boolean isInProgress);

    private static native void native_ReportSignInResult(boolean isSuccess, boolean isCancelled);
}
