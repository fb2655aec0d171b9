#include "framework/core/AndroidContext.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>

#include "framework/core/Directory.h"
#include "framework/core/JavaText.h"
#include "framework/core/Log.h"
#include "framework/core/SafeFile.h"
#include "kits/AssetManager.h"

namespace {

constexpr size_t kCallMessageSize = 1024;

std::atomic<JavaVM*> g_vm{nullptr};

LTAndroidContext& context() {
    static LTAndroidContext context;
    return context;
}

jclass g_crasher = nullptr;
jobject g_activity = nullptr;

// Lookups and calls whose class, method or object is missing end in an exception.
template <class Result>
Result orNull(JNIEnv* env, Result result) {
    return clearJavaException(env) ? nullptr : result;
}

jobject callForObject(JNIEnv* env, jobject object, const char* name, const char* signature) {
    const jclass type = env->GetObjectClass(object);
    const jmethodID method = orNull(env, env->GetMethodID(type, name, signature));
    env->DeleteLocalRef(type);
    return method ? orNull(env, env->CallObjectMethod(object, method)) : nullptr;
}

void giveContextToHelper(JNIEnv* env) {
    const jclass helper = orNull(env, env->FindClass(JAVA_PACKAGE "LTJNIHelper"));
    if (!helper) {
        return;
    }
    if (const jmethodID setContext = orNull(
            env, env->GetStaticMethodID(helper, "setContext", "(Landroid/app/Activity;)V"))) {
        env->CallStaticVoidMethod(helper, setContext, g_activity);
        clearJavaException(env);
    }
    env->DeleteLocalRef(helper);
}

}  // namespace

void LT_android_set_VM(JavaVM* vm) {
    g_vm = vm;
}

JavaVM* LT_android_get_VM() {
    return g_vm;
}

LTAndroidContext* LT_android_get_context() {
    return &context();
}

JNIEnv* LT_android_get_current_JNIEnv() {
    JavaVM* const vm = g_vm;
    void* env = nullptr;
    return vm && vm->GetEnv(&env, JNI_VERSION_1_4) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
}

void LT_android_init(JavaVM* vm, jobject activity) {
    LT_android_set_VM(vm);
    LTAndroidContext& context = ::context();
    context = {};
    JNIEnv* const env = LT_android_get_current_JNIEnv();
    if (!env) {
        return;
    }
    const jclass crasher = orNull(env, env->FindClass(JAVA_PACKAGE "IndependenceCrasher"));
    if (!crasher) {
        return;
    }
    g_crasher = static_cast<jclass>(env->NewGlobalRef(crasher));
    g_activity = env->NewGlobalRef(activity);
    giveContextToHelper(env);

    const jobject assets =
        callForObject(env, activity, "getAssets", "()Landroid/content/res/AssetManager;");
    if (!assets) {
        return;
    }
    context.assetManagerRef = env->NewGlobalRef(assets);
    context.assetManager = AAssetManager_fromJava(env, context.assetManagerRef);

    const jobject folder = callForObject(env, activity, "getFilesDir", "()Ljava/io/File;");
    if (!folder) {
        return;
    }
    context.filesDir =
        fromJavaText(env, static_cast<jstring>(callForObject(env, folder, "getAbsolutePath",
                                                             "()Ljava/lang/String;")));
    lussetBase::IO::Directory* const directory = lussetBase::IO::Directory::getIMP();
    // The file shows the Java side that the folders are there.
    if (!directory->initialize() ||
        !writeFileSafely(directory->getCachePath() + "/wenara.sign", "")) {
        logMessage(LogLevel::Error, "AndroidContext", "the device has no storage");
    }
}

void LT_android_terminate() {
    if (JNIEnv* const env = LT_android_get_current_JNIEnv()) {
        env->DeleteGlobalRef(context().assetManagerRef);
        env->DeleteGlobalRef(g_activity);
    }
    context() = {};
    g_activity = nullptr;
}

void LT_android_throw(int, const char* format, ...) {
    char message[kCallMessageSize];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof(message), format, arguments);
    va_end(arguments);
    JNIEnv* const env = LT_android_get_current_JNIEnv();
    if (!env || !g_crasher) {
        return;
    }
    if (const jmethodID crash =
            orNull(env, env->GetStaticMethodID(g_crasher, "crash", "(Ljava/lang/String;)V"))) {
        env->CallStaticVoidMethod(g_crasher, crash, toJavaText(env, message));
        clearJavaException(env);
    }
}
