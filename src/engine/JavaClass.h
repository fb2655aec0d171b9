#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/JavaCall.h"
#include "engine/JniHelper.h"

namespace engine {

// Something of the Java side whose methods are called by name: a class, with its static methods,
// or an object. The signature follows from the C++ types: bool, int32_t, int64_t, float, double,
// texts, lists of texts, JavaObject.
class JavaTarget {
public:
    // Without a result: whether the method was there and came to its end. With one: nothing when
    // it was missing or threw, and for a null text.
    template <class Result = void, class... Arguments>
    java::Answer<Result> call(const char* method, const Arguments&... arguments) const {
        return invoke<java::Answer<Result>>(
            method, java::Result<Result>::kSignature,
            [this](JNIEnv* env, jmethodID id, const jvalue* values) {
                return java::Result<Result>::call(env, m_type, m_object, id, values);
            },
            arguments...);
    }

    // Null when it is missing, and without a VM.
    jclass type() const { return m_type; }

protected:
    // Makes the call with the arguments as Java has them; an empty answer when there is none.
    template <class Answer, class Call, class... Arguments>
    Answer invoke(const char* method, const std::string& result, const Call& call,
                  const Arguments&... arguments) const {
        JNIEnv* const env = m_type ? JniHelper::environment() : nullptr;
        if (!env) {
            return {};
        }
        const java::LocalFrame frame(env);
        std::string signature = "(";
        ((signature += java::signatureOf(arguments)), ...);
        signature += ')';
        signature += result;
        const jmethodID id = java::findMethod(env, m_type, m_object, method, signature);
        if (!id) {
            return {};
        }
        const std::array<jvalue, sizeof...(Arguments) + 1> values{java::toJava(env, arguments)...};
        return call(env, id, values.data());
    }

    jclass m_type = nullptr;
    jobject m_object = nullptr;
};

// An object, kept for as long as this lives.
class JavaInstance : public JavaTarget {
public:
    JavaInstance(JNIEnv* env, jobject object);
    ~JavaInstance();
    JavaInstance(const JavaInstance&) = delete;
    JavaInstance& operator=(const JavaInstance&) = delete;

    jobject object() const { return m_object; }
    // 0 when it has no such field.
    int32_t getInt(const char* field) const;
};

// A class, known by its whole name. Objects of this type stand at file scope, where the library's
// load finds them.
class JavaClass : public JavaTarget {
public:
    explicit JavaClass(const char* name);
    JavaClass(const JavaClass&) = delete;
    JavaClass& operator=(const JavaClass&) = delete;

    // The object that a static method gives; its type is the one that the method declares. Null
    // when there is none.
    template <class... Arguments>
    std::unique_ptr<JavaInstance> getObject(const char* method, const char* type,
                                            const Arguments&... arguments) const {
        return invoke<std::unique_ptr<JavaInstance>>(
            method, java::signatureOf(JavaObject{nullptr, type}),
            [this](JNIEnv* env, jmethodID id, const jvalue* values) {
                return keep(env, env->CallStaticObjectMethodA(m_type, id, values));
            },
            arguments...);
    }

private:
    friend class JniHelper;
    void load(JNIEnv* env);
    static std::unique_ptr<JavaInstance> keep(JNIEnv* env, jobject object);

    const char* m_name;
};

}  // namespace engine
