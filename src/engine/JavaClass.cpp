#include "engine/JavaClass.h"

#include "framework/core/Log.h"

namespace engine {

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

std::unique_ptr<JavaInstance> JavaClass::getObject(const char* method, const char* type) const {
    JNIEnv* const env = m_type ? JniHelper::environment() : nullptr;
    if (!env) {
        return nullptr;
    }
    const java::LocalFrame frame(env);
    const jmethodID id =
        java::findMethod(env, m_type, nullptr, method, std::string("()L") + type + ";");
    const jobject object = id ? env->CallStaticObjectMethod(m_type, id) : nullptr;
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

}  // namespace engine
