/*
 * Translates a call between C++ and JNI by overloads and specializations chosen from the C++
 * types. signatureOf gives an argument's part of the method signature and toJava its value; Result
 * adds the return type's part, makes the matching JNI call and turns the outcome back into C++.
 * The two overload sets must agree, since JNI reads a jvalue as the signature says. JavaTarget
 * opens a LocalFrame first, then finds the method, then converts the arguments.
 */
#pragma once

#include <jni.h>

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/JavaText.h"

namespace engine {

// An object that is handed on to Java, with the class that the method's signature names.
struct JavaObject {
    jobject object;
    // Written with slashes and without the leading L and the semicolon, as in "java/lang/String".
    const char* type;
};

// What JavaTarget needs to make a call from C++ types.
namespace java {

// Without an object the method is a static one.
jmethodID findMethod(JNIEnv* env, jclass type, jobject object, const char* name,
                     const std::string& signature);

// Frees the local references of a call, which would pile up on a native thread.
class LocalFrame {
public:
    explicit LocalFrame(JNIEnv* env) : m_env(env) { env->PushLocalFrame(32); }
    // Popping with null carries no reference out, so a result must become a C++ value or a global
    // reference before the frame ends.
    ~LocalFrame() { m_env->PopLocalFrame(nullptr); }
    LocalFrame(const LocalFrame&) = delete;
    LocalFrame& operator=(const LocalFrame&) = delete;

private:
    JNIEnv* m_env;
};

inline std::string signatureOf(bool) {
    return "Z";
}
inline std::string signatureOf(int32_t) {
    return "I";
}
inline std::string signatureOf(int64_t) {
    return "J";
}
inline std::string signatureOf(float) {
    return "F";
}
inline std::string signatureOf(double) {
    return "D";
}
// Without this overload a text literal would choose bool, because the built-in pointer conversion
// is preferred to building a string_view.
inline std::string signatureOf(const char*) {
    return "Ljava/lang/String;";
}
inline std::string signatureOf(std::string_view) {
    return "Ljava/lang/String;";
}
inline std::string signatureOf(const std::vector<std::string>&) {
    return "[Ljava/lang/String;";
}
std::string signatureOf(JavaObject value);

inline jvalue toJava(JNIEnv*, bool value) {
    return {.z = value};
}
inline jvalue toJava(JNIEnv*, int32_t value) {
    return {.i = value};
}
inline jvalue toJava(JNIEnv*, int64_t value) {
    return {.j = value};
}
inline jvalue toJava(JNIEnv*, float value) {
    return {.f = value};
}
inline jvalue toJava(JNIEnv*, double value) {
    return {.d = value};
}
inline jvalue toJava(JNIEnv*, JavaObject value) {
    return {.l = value.object};
}
inline jvalue toJava(JNIEnv* env, std::string_view text) {
    return {.l = toJavaText(env, text)};
}
// A string_view must not be built from a null pointer, so null is replaced first.
inline jvalue toJava(JNIEnv* env, const char* text) {
    return toJava(env, std::string_view(text ? text : ""));
}
jvalue toJava(JNIEnv* env, const std::vector<std::string>& texts);

// How a method with such a result is called.
template <class Type, auto Call, auto CallStatic>
struct PlainResult {
    static std::optional<Type> call(JNIEnv* env, jclass type, jobject object, jmethodID method,
                                    const jvalue* arguments) {
        const auto result = object ? (env->*Call)(object, method, arguments)
                                   : (env->*CallStatic)(type, method, arguments);
        // After a throw the result has no meaning, so it is discarded when an exception was
        // cleared.
        return clearJavaException(env) ? std::nullopt : std::optional<Type>(result);
    }
};

// Declared only, so a result type without a specialization, such as double, does not compile.
template <class Type>
struct Result;

template <>
struct Result<bool>
    : PlainResult<bool, &JNIEnv::CallBooleanMethodA, &JNIEnv::CallStaticBooleanMethodA> {
    static constexpr const char* kSignature = "Z";
};
template <>
struct Result<int32_t>
    : PlainResult<int32_t, &JNIEnv::CallIntMethodA, &JNIEnv::CallStaticIntMethodA> {
    static constexpr const char* kSignature = "I";
};
template <>
struct Result<int64_t>
    : PlainResult<int64_t, &JNIEnv::CallLongMethodA, &JNIEnv::CallStaticLongMethodA> {
    static constexpr const char* kSignature = "J";
};
template <>
struct Result<float>
    : PlainResult<float, &JNIEnv::CallFloatMethodA, &JNIEnv::CallStaticFloatMethodA> {
    static constexpr const char* kSignature = "F";
};

template <>
struct Result<std::string> {
    static constexpr const char* kSignature = "Ljava/lang/String;";
    static std::optional<std::string> call(JNIEnv* env, jclass type, jobject object,
                                           jmethodID method, const jvalue* arguments) {
        const jobject text = object ? env->CallObjectMethodA(object, method, arguments)
                                    : env->CallStaticObjectMethodA(type, method, arguments);
        // A null text and a throw both end as nothing. The exception is cleared first, before the
        // text is read through further JNI calls.
        return clearJavaException(env) || !text
                   ? std::nullopt
                   : std::optional(fromJavaText(env, static_cast<jstring>(text)));
    }
};

// With no value to return, the answer is whether the method ran without a throw.
template <>
struct Result<void> {
    static constexpr const char* kSignature = "V";
    static bool call(JNIEnv* env, jclass type, jobject object, jmethodID method,
                     const jvalue* arguments) {
        if (object) {
            env->CallVoidMethodA(object, method, arguments);
        } else {
            env->CallStaticVoidMethodA(type, method, arguments);
        }
        return !clearJavaException(env);
    }
};

// Takes the type from the declaration of call without calling it: bool for void, an optional for
// the others. An empty initializer makes either one the failed answer, which JavaTarget relies on.
template <class Type>
using Answer = decltype(Result<Type>::call(nullptr, nullptr, nullptr, nullptr, nullptr));

}  // namespace java

}  // namespace engine
