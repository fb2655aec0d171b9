/*
 * Holds Java classes and objects by global references, which stay valid across threads and calls.
 * A class enters itself in JniHelper's list when constructed and gets its reference in load; until
 * then, or if the class is missing, calls on it give an empty answer. An object holds references
 * to itself and its type until it is destroyed.
 */
#include "engine/JavaClass.h"

#include "framework/core/Log.h"

namespace engine {

// Only the pointer is stored, so the name must live until load has used it, as a literal does.
JavaClass::JavaClass(const char* name) : m_name(name) {
    JniHelper::classes().push_back(this);
}

void JavaClass::load(JNIEnv* env) {
    const jclass found = env->FindClass(m_name);
    if (!found) {
        env->ExceptionClear();
        logMessage(LogLevel::Error, "JavaClass", "%s is missing", m_name);
        return;
    }
    m_type = static_cast<jclass>(env->NewGlobalRef(found));
    env->DeleteLocalRef(found);
}

std::unique_ptr<JavaInstance> JavaClass::keep(JNIEnv* env, jobject object) {
    return clearJavaException(env) || !object ? nullptr
                                              : std::make_unique<JavaInstance>(env, object);
}

JavaInstance::JavaInstance(JNIEnv* env, jobject object) {
    const jclass type = env->GetObjectClass(object);
    m_type = static_cast<jclass>(env->NewGlobalRef(type));
    m_object = env->NewGlobalRef(object);
    env->DeleteLocalRef(type);
}

JavaInstance::~JavaInstance() {
    if (JNIEnv* const env = JniHelper::environment()) {
        env->DeleteGlobalRef(m_object);
        env->DeleteGlobalRef(m_type);
    }
}

int32_t JavaInstance::getInt(const char* field) const {
    JNIEnv* const env = JniHelper::environment();
    const jfieldID id = env ? env->GetFieldID(m_type, field, "I") : nullptr;
    // A missing int field leaves an exception and a null id; the exception is cleared and the id
    // is not used.
    return env && !clearJavaException(env) ? env->GetIntField(m_object, id) : 0;
}

}  // namespace engine
