/*
 * Passes sign-in and posting requests to a Java class and hands the results to a listener.
 * authorize() returns nothing itself; its outcome comes later through nativeAuthResult, as a
 * photo's does through nativePostPhotoResult. Both post to the main thread and give the listener
 * Java's number unchanged.
 */
#include "framework/platform/LTFacebook.h"

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTFacebook.h"

namespace lussetBase::Social {

namespace {

const engine::JavaClass g_facebook(JAVA_PACKAGE "LTFacebook");

}  // namespace

LTFacebook* LTFacebook::getInstance() {
    static LTFacebook facebook;
    return &facebook;
}

void LTFacebook::authorize() {
    g_facebook.call("authorize");
}

bool LTFacebook::isAuthorized() const {
    // A call without an answer counts as not signed in.
    return g_facebook.call<bool>("isAuthorize").value_or(false);
}

void LTFacebook::clearAuthSession() {
    g_facebook.call("clearAuthSession");
}

void LTFacebook::statusUpdate(const std::string& text) {
    g_facebook.call("statusUpdate", text);
}

void LTFacebook::statusUpdateWithMedia(const std::string& text, const std::string& mediaPath) {
    g_facebook.call("statusUpdateWithMedia", text, mediaPath);
}

}  // namespace lussetBase::Social

using lussetBase::Social::LTFacebook;

void Java_jp_co_wenara_lusset_lib_LTFacebook_nativeAuthResult(JNIEnv*, jclass, jint result) {
    postToMainThread([result] {
        // Looked up when the task runs, since the weak listener may have gone after the result was
        // posted.
        if (LTFacebook::getInstance()->listener) {
            LTFacebook::getInstance()->listener->authorized(result);
        }
    });
}

void Java_jp_co_wenara_lusset_lib_LTFacebook_nativePostPhotoResult(JNIEnv*, jclass, jint result) {
    postToMainThread([result] {
        if (LTFacebook::getInstance()->listener) {
            LTFacebook::getInstance()->listener->postedPhoto(result);
        }
    });
}
