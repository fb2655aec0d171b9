/*
 * Sets up the native side when Java hands over its activity, with or without sound, and later
 * switches the sound device's silent mode. Both ways in share start(), which must store the Java
 * VM and activity before anything else uses them, and which answers whether the cache folder is
 * there.
 */
#include "framework/core/AndroidContext.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/ResultCode.h"
#include "framework/platform/SoundDevice.h"
#include "jni/jp_co_wenara_lusset_lib_LTJNIHelper.h"

// The Java side's first calls.

namespace {

// Services start when they are first used; the folders must be there before.
jint start(JNIEnv* env, jobject activity, bool hasSound) {
    JavaVM* vm = nullptr;
    // A JNIEnv belongs to its thread, while the VM serves the whole process, so the VM is what
    // gets passed on.
    env->GetJavaVM(&vm);
    LT_android_init(vm, activity);
    if (hasSound) {
        lussetBase::SoundDevice::getDevice().initialize();
    }
    const lussetBase::IO::Directory& directory = *lussetBase::IO::Directory::getIMP();
    // Something else than a folder at the cache path, or nothing there, makes Java get LT_FAILURE.
    return directory.getType(directory.getCachePath()) == FILE_KIND_DIRECTORY ? LT_SUCCESS
                                                                              : LT_FAILURE;
}

}  // namespace

jint Java_jp_co_wenara_lusset_lib_LTJNIHelper_initNativeContext(JNIEnv* env, jclass,
                                                                jobject activity) {
    return start(env, activity, true);
}

jint Java_jp_co_wenara_lusset_lib_LTJNIHelper_initNativeContextDisableSound(JNIEnv* env, jclass,
                                                                            jobject activity) {
    return start(env, activity, false);
}

void Java_jp_co_wenara_lusset_lib_LTJNIHelper_abort(JNIEnv*, jclass) {}

void Java_jp_co_wenara_lusset_lib_LTJNIHelper_enterAudioSilentMode(JNIEnv*, jclass) {
    lussetBase::SoundDevice::getDevice().setSilentMode(true);
}

void Java_jp_co_wenara_lusset_lib_LTJNIHelper_leaveAudioSilentMode(JNIEnv*, jclass) {
    lussetBase::SoundDevice::getDevice().setSilentMode(false);
}
