/*
 * Holds the larger pieces of a call into Java: looking up a method by name and signature, and
 * building a Java array from a list of texts.
 */
#include "engine/JavaCall.h"

#include "framework/core/Log.h"

namespace engine::java {

std::string signatureOf(JavaObject value) {
    return std::string("L") + value.type + ";";
}

jmethodID findMethod(JNIEnv* env, jclass type, jobject object, const char* name,
                     const std::string& signature) {
    const jmethodID method = object ? env->GetMethodID(type, name, signature.c_str())
                                    : env->GetStaticMethodID(type, name, signature.c_str());
    if (!method) {
        // A failed lookup leaves a Java exception pending, and most JNI calls are not allowed
        // until it is cleared.
        env->ExceptionClear();
        logMessage(LogLevel::Error, "JavaClass", "no method %s%s", name, signature.c_str());
    }
    return method;
}

jvalue toJava(JNIEnv* env, const std::vector<std::string>& texts) {
    const jclass type = env->FindClass("java/lang/String");
    const jobjectArray array = env->NewObjectArray(static_cast<jsize>(texts.size()), type, nullptr);
    for (size_t i = 0; array && i < texts.size(); ++i) {
        const jstring text = toJavaText(env, texts[i]);
        env->SetObjectArrayElement(array, static_cast<jsize>(i), text);
        // Freed in each round, since the frame of a call asks for room for 32 references and a
        // list may be longer.
        env->DeleteLocalRef(text);
    }
    jvalue value;
    value.l = array;
    return value;
}

}  // namespace engine::java
