/*
 * Gives threads a JNI environment and loads the registered Java classes when the VM loads the
 * library. A thread that already has an environment is left as it is; one attached here is marked
 * in a thread-local flag, whose destructor detaches it when the thread ends.
 */
#include "engine/JniHelper.h"

#include "engine/JavaClass.h"
#include "framework/core/AndroidContext.h"

namespace engine {

namespace {

// The VM must not lose a thread that is still attached.
struct Attachment {
    bool isOurs = false;
    ~Attachment() { detach(); }

    // Clearing the flag makes a second call, or the destructor afterwards, do nothing.
    void detach() {
        if (isOurs) {
            isOurs = false;
            LT_android_get_VM()->DetachCurrentThread();
        }
    }
};

thread_local Attachment t_attachment;

}  // namespace

JNIEnv* JniHelper::environment() {
    if (JNIEnv* const env = LT_android_get_current_JNIEnv()) {
        return env;
    }
    JavaVM* const vm = LT_android_get_VM();
    void* env = nullptr;
    if (!vm || vm->AttachCurrentThread(&env, nullptr) != JNI_OK) {
        return nullptr;
    }
    t_attachment.isOurs = true;
    return static_cast<JNIEnv*>(env);
}

void JniHelper::detachThread() {
    t_attachment.detach();
}

void JniHelper::load(JavaVM* vm) {
    // Has to come first, because environment() needs the VM.
    LT_android_set_VM(vm);
    JNIEnv* const env = environment();
    for (JavaClass* const javaClass : classes()) {
        javaClass->load(env);
    }
}

// A static inside the function is built on first use, so a JavaClass at file scope can register
// whatever the order of initialization between source files.
std::vector<JavaClass*>& JniHelper::classes() {
    static std::vector<JavaClass*> classes;
    return classes;
}

}  // namespace engine

extern "C" JNIEXPORT jint JNI_OnLoad(JavaVM* vm, void*) {
    engine::JniHelper::load(vm);
    return JNI_VERSION_1_4;
}
