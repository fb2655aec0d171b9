/*
 * Passes sign-in and achievement requests to Java and keeps the sign-in state that Java reports.
 * The state is atomic and set directly in Java's callback, so the queries need no call to Java. A
 * result is posted to the main thread for the listener instead, and doesn't change the state.
 */
#include "framework/platform/PlayGameService.h"

#include <atomic>

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTPlayGameService.h"

namespace lussetBase::PlayGameService {

namespace {

enum class State { SignedOut, InProgress, SignedIn };

const engine::JavaClass g_service(JAVA_PACKAGE "LTPlayGameService");

std::atomic<State> g_state{State::SignedOut};
WeakPointer<LTPlayGameServiceListener> g_listener;

}  // namespace

void registerListener(const WeakPointer<LTPlayGameServiceListener>& listener) {
    g_listener = listener;
}

void StartSignIn() {
    // Java is asked even while a sign-in is in progress; only a completed one makes this do
    // nothing.
    if (!IsSignedIn()) {
        g_service.call("postStartSignIn");
    }
}

bool IsSignedIn() {
    return g_state == State::SignedIn;
}

bool IsInProgress() {
    return g_state == State::InProgress;
}

void UnlockAchievement(const char* id) {
    g_service.call("postUnlockAchievement", id);
}

void ShowAchievement() {
    g_service.call("showAchievement");
}

}  // namespace lussetBase::PlayGameService

using namespace lussetBase::PlayGameService;

void Java_jp_co_wenara_lusset_lib_LTPlayGameService_native_1ReportSignInState(
    JNIEnv*, jclass, jboolean isSignedIn, jboolean isInProgress) {
    // Progress outweighs the rest: with both flags set the state is InProgress, and IsSignedIn()
    // is false.
    g_state = isInProgress ? State::InProgress : isSignedIn ? State::SignedIn : State::SignedOut;
}

void Java_jp_co_wenara_lusset_lib_LTPlayGameService_native_1ReportSignInResult(
    JNIEnv*, jclass, jboolean isSuccess, jboolean isCancelled) {
    const LTPlayGameServiceResult result = isSuccess     ? SIGN_IN_SUCCESS
                                           : isCancelled ? SIGN_IN_CANCEL
                                                         : SIGN_IN_FAILED;
    postToMainThread([result] {
        // Looked up only when the work runs, so a listener registered in the meantime gets the
        // result.
        if (g_listener) {
            g_listener->onSignInResult(result);
        }
    });
}
