#include "framework/core/Log.h"
#include "jni/jp_co_wenara_engine_GameRenderer.h"

void Java_jp_co_wenara_engine_GameRenderer_nativeInit(JNIEnv*, jclass, jint width, jint height) {
    notBuilt("engine");
}

void Java_jp_co_wenara_engine_GameRenderer_nativeRender(JNIEnv*, jclass) {}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchBegan(JNIEnv*, jclass, jint id, jfloat x,
                                                            jfloat y) {}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchMoved(JNIEnv*, jclass, jint id, jfloat x,
                                                            jfloat y) {}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchEnded(JNIEnv*, jclass, jint id, jfloat x,
                                                            jfloat y) {}

void Java_jp_co_wenara_engine_GameRenderer_nativeTouchCancelled(JNIEnv*, jclass, jint id, jfloat x,
                                                                jfloat y) {}

void Java_jp_co_wenara_engine_GameRenderer_nativeBackKey(JNIEnv*, jclass) {}

void Java_jp_co_wenara_engine_GameRenderer_nativePause(JNIEnv*, jclass) {}

void Java_jp_co_wenara_engine_GameRenderer_nativeResume(JNIEnv*, jclass) {}
