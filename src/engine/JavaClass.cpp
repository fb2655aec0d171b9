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

JavaInstance::JavaInstance(const JavaClass& type, JNIEnv* env, jobject object) {
    m_type = type.type();
    m_object = env->NewGlobalRef(object);
}

JavaInstance::~JavaInstance() {
    if (JNIEnv* const env = JniHelper::environment()) {
        env->DeleteGlobalRef(m_object);
    }
}

}  // namespace engine
