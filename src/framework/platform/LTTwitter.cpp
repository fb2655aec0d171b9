/*
 * Drives a Twitter login and posts through a Java helper, and brings its answers to a listener on
 * the main thread. A login follows the steps of OAuth: a request token, the page where the player
 * agrees, a verifier, and the access token made from these. The steps don't follow each other by
 * themselves; the caller starts the next one when the listener has heard the last. The single
 * object lives from initialize to dispose and holds the listener, so answers outside that time are
 * dropped.
 */
#include "framework/platform/LTTwitter.h"

#include "engine/JavaClass.h"
#include "framework/core/ResultCode.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTTwitterHelper.h"

namespace lussetBase::Social::Twitter {

namespace {

const engine::JavaClass g_twitter(JAVA_PACKAGE "LTTwitterHelper");

}  // namespace

LTTwitter* LTTwitter::m_pSelf = nullptr;

int32_t LTTwitter::initialize() {
    // A repeated call keeps the object, and with it the listener and the access token.
    if (m_pSelf) {
        return LT_SUCCESS;
    }
    m_pSelf = new LTTwitter;
    return g_twitter.call<bool>("initialize").value_or(false) ? LT_SUCCESS : LT_FAILURE;
}

void LTTwitter::dispose() {
    if (m_pSelf) {
        // Java is told first. Clearing the pointer afterwards matters as much as the delete,
        // because answers still waiting for the main thread test it before they use the object.
        g_twitter.call("finalization");
        delete m_pSelf;
        m_pSelf = nullptr;
    }
}

int32_t LTTwitter::statusUpdate(const std::string& text) {
    // Success means only that Java took the call. Whether the text was posted is heard later,
    // through updatedStatus or failed. Empty text fails at once, without a call.
    return !text.empty() && g_twitter.call("updateStatus", text) ? LT_SUCCESS : LT_FAILURE;
}

int32_t LTTwitter::statusUpdateWithMedia(const std::string& text, const std::string& mediaPath) {
    // Both the text and the path are needed; if one is empty, Java isn't called.
    return !text.empty() && !mediaPath.empty() &&
                   g_twitter.call("updateStatusWithMedia", text, mediaPath)
               ? LT_SUCCESS
               : LT_FAILURE;
}

void LTTwitter::setConsumerKey(const std::string& key, const std::string& secret) {
    g_twitter.call("setConsumerKey", key, secret);
}

void LTTwitter::getOAuthRequestToken(const std::string& callbackAddress) {
    g_twitter.call("getOAuthRequestToken", callbackAddress);
}

void LTTwitter::openAuthorizeURL(const std::string& address) {
    g_twitter.call("openAuthorizeURL", address);
}

void LTTwitter::getVerifier(std::string& verifier) {
    // The caller's string is overwritten in either case, so an old verifier doesn't survive a call
    // that gave none.
    verifier = g_twitter.call<std::string>("getVerifier").value_or("");
}

void LTTwitter::getOAuthAccessToken(const std::string& token, const std::string& secret,
                                    const std::string& verifier) {
    g_twitter.call("getOAuthAccessToken", token, secret, verifier);
}

void LTTwitter::setAccessToken(const std::string& token, const std::string& secret) {
    // Kept here whether or not the call to Java succeeds.
    m_accessToken = token;
    m_accessSecret = secret;
    g_twitter.call("setAccessToken", token, secret);
}

void LTTwitter::refreshAuthorization() {
    g_twitter.call("refreshAuthorization");
}

bool LTTwitter::isAuthorizationError(const std::string& text) {
    // The search heeds upper and lower case and finds a sign anywhere in the text. "Received
    // authentication challenge is null" misses the second sign, because of its small letters, but
    // matches the third.
    for (const char* sign :
         {"No authentication", "Authentication Challenge", "Received authentication"}) {
        if (text.find(sign) != std::string::npos) {
            return true;
        }
    }
    return false;
}

}  // namespace lussetBase::Social::Twitter

using namespace lussetBase::Social::Twitter;

namespace {

void tellListener(std::function<void(LTTwitterListener&)> call) {
    postToMainThread([call = std::move(call)] {
        // Both tests run on the main thread, just before the call, since dispose or the end of the
        // listener may come between the answer and this task. For the same reason dispose belongs
        // on the main thread.
        if (LTTwitter::m_pSelf && LTTwitter::m_pSelf->listener) {
            call(*LTTwitter::m_pSelf->listener.get());
        }
    });
}

}  // namespace

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativegotOAuthRequestToken(JNIEnv* env, jclass,
                                                                             jstring token,
                                                                             jstring secret,
                                                                             jstring address) {
    // The strings are copied while env and the references are still valid, since the task runs
    // after they have ended.
    tellListener([token = fromJavaText(env, token), secret = fromJavaText(env, secret),
                  address = fromJavaText(env, address)](LTTwitterListener& listener) {
        listener.gotRequestToken(token, secret, address);
    });
}

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativegotOAuthVerifier(JNIEnv* env, jclass,
                                                                         jstring verifier) {
    tellListener([verifier = fromJavaText(env, verifier)](LTTwitterListener& listener) {
        listener.gotVerifier(verifier);
    });
}

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativecloseAuthorizeURL(JNIEnv*, jclass) {
    tellListener([](LTTwitterListener& listener) { listener.closedAuthorizePage(); });
}

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativegotOAuthAccessToken(JNIEnv* env, jclass,
                                                                            jstring token,
                                                                            jstring secret) {
    tellListener([token = fromJavaText(env, token), secret = fromJavaText(env, secret)](
                     LTTwitterListener& listener) { listener.gotAccessToken(token, secret); });
}

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativeupdatedStatus(JNIEnv*, jclass) {
    // Text alone and text with media are reported by separate methods, which lets the listener
    // tell which post is done.
    tellListener([](LTTwitterListener& listener) { listener.updatedStatus(); });
}

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativeupdatedStatusWithMedia(JNIEnv*, jclass) {
    tellListener([](LTTwitterListener& listener) { listener.updatedStatusWithMedia(); });
}

void Java_jp_co_wenara_lusset_lib_LTTwitterHelper_nativeonException(JNIEnv* env, jclass,
                                                                    jstring message, jint first,
                                                                    jint second, jstring detail,
                                                                    jboolean flag) {
    tellListener([=, message = fromJavaText(env, message),
                  detail = fromJavaText(env, detail)](LTTwitterListener& listener) {
        // Lies apart from bit 0, which carries Java's flag, so that one number can hold both.
        constexpr uint32_t kNotAuthorized = 0x100;
        // All three conditions must hold; with other numbers the detail isn't searched. For -1,
        // -1, "No authentication challenges found" and a set flag the listener gets 0x101, but
        // with 0 as the first number it gets 1.
        const bool isNotAuthorized =
            first == -1 && second == -1 && LTTwitter::isAuthorizationError(detail);
        listener.failed(message, first, second, detail,
                        (flag ? 1 : 0) | (isNotAuthorized ? kNotAuthorized : 0));
    });
}
