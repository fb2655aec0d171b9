/*
 * Takes calls from Java, answering some at once and handing sign-in results on to listeners. The
 * results arrive as Java strings or a Java map; they are turned into C++ text during the call and
 * then posted to the main thread, where the listener is told if there is one.
 */
#include <cstdlib>
#include <map>

#include "data/user/UserDataManager.h"
#include "engine/JavaCall.h"
#include "framework/platform/MainThread.h"
#include "framework/platform/SignInListeners.h"
#include "jni/jp_co_wenara_util_config_AppConfigure.h"

// What Java asks of the application, and the results of the sign-ins that it performed.

namespace {

// Calls a method without arguments that returns an object. A null object, an unknown class or
// method, or an exception all end in null, so calls can be chained and only the last result
// tested.
jobject callForObject(JNIEnv* env, jobject object, const char* type, const char* name,
                      const char* signature) {
    const jclass found = object ? env->FindClass(type) : nullptr;
    const jmethodID method = found ? env->GetMethodID(found, name, signature) : nullptr;
    const jobject result = method ? env->CallObjectMethod(object, method) : nullptr;
    // A failed lookup or call leaves a Java exception pending, and most JNI calls are not allowed
    // until it is cleared.
    return clearJavaException(env) ? nullptr : result;
}

// A null map, or one that can't be read, gives an empty result.
std::map<std::string, std::string> readMap(JNIEnv* env, jobject map) {
    std::map<std::string, std::string> texts;
    const jobject set = callForObject(env, map, "java/util/Map", "entrySet", "()Ljava/util/Set;");
    const auto entries = static_cast<jobjectArray>(
        callForObject(env, set, "java/util/Set", "toArray", "()[Ljava/lang/Object;"));
    const jsize count = entries ? env->GetArrayLength(entries) : 0;
    for (jsize i = 0; i < count; ++i) {
        // Each round makes several local references. The frame frees them at the end of the round,
        // so a large map doesn't fill the table of references.
        const engine::java::LocalFrame frame(env);
        const jobject entry = env->GetObjectArrayElement(entries, i);
        const auto text = [&](const char* getter) {
            return fromJavaText(
                env, static_cast<jstring>(callForObject(env, entry, "java/util/Map$Entry", getter,
                                                        "()Ljava/lang/Object;")));
        };
        texts.emplace(text("getKey"), text("getValue"));
    }
    return texts;
}

}  // namespace

jstring Java_jp_co_wenara_util_config_AppConfigure_getWebViewErrorTemplate(JNIEnv* env, jclass) {
    return toJavaText(env, "");
}

jstring Java_jp_co_wenara_util_config_AppConfigure_getUserId(JNIEnv* env, jclass) {
    return toJavaText(env, std::to_string(UserDataManager::getUserId()));
}

void Java_jp_co_wenara_util_config_AppConfigure_callbackSnsAuthnication(
    JNIEnv* env, jclass, jstring code, jstring operation, jstring token, jstring account) {
    // The texts are copied here because the Java references and the environment are valid only in
    // this call and on its thread, while the work runs later.
    postToMainThread([code = fromJavaText(env, code), operation = fromJavaText(env, operation),
                      token = fromJavaText(env, token), account = fromJavaText(env, account)] {
        // Looked up when the work runs, as the listener may have changed or gone since it was
        // posted. An operation that isn't a number reaches it as 0.
        if (SnsMobileDataMigration::listener) {
            SnsMobileDataMigration::listener->onCallBack(code.c_str(), std::atoi(operation.c_str()),
                                                         token.c_str(), account.c_str());
        }
    });
}

void Java_jp_co_wenara_util_config_AppConfigure_callbackMTIDLink(JNIEnv* env, jclass,
                                                                 jobject result) {
    // The map is read before posting, for the same reason as the texts above.
    postToMainThread([parameters = readMap(env, result)] {
        if (MTIDLinkResultChecker::listener) {
            MTIDLinkResultChecker::listener->onCallBack(parameters);
        }
    });
}
