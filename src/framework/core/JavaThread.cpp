/*
 * Attaches a thread for one scope; only the instance that attached it detaches it, so nested
 * instances keep the outer attachment.
 */
#include "framework/core/JavaThread.h"

#include "framework/core/AndroidContext.h"

JavaThread::JavaThread() {
    JavaVM* const vm = LT_android_get_VM();
    void* env = nullptr;
    if (vm && !LT_android_get_current_JNIEnv() &&
        vm->AttachCurrentThreadAsDaemon(&env, nullptr) == JNI_OK) {
        m_attachedTo = vm;
    }
}

JavaThread::~JavaThread() {
    if (m_attachedTo) {
        m_attachedTo->DetachCurrentThread();
    }
}
