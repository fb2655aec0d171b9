#include "framework/core/AndroidContext.h"
#include "framework/core/Log.h"
#include "jni/jp_co_wenara_lusset_lib_LTJNIHelper.h"

// The Java side's first calls.

namespace {

jint start(JNIEnv* env, jobject activity, bool hasSound) {
    JavaVM* vm = nullptr;
    env->GetJavaVM(&vm);
    LT_android_init(vm, activity);
    notBuilt("framework services");
    return 0;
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
    notBuilt("silent mode");
}

void Java_jp_co_wenara_lusset_lib_LTJNIHelper_leaveAudioSilentMode(JNIEnv*, jclass) {
    notBuilt("silent mode");
}
