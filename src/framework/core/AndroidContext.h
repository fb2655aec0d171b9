#pragma once

#include <jni.h>

#include <string>

struct AAssetManager;

// What Java handed over at start. Without a Java VM (plain tests) everything here is null or empty.
struct LTAndroidContext {
    jobject assetManagerRef = nullptr;
    AAssetManager* assetManager = nullptr;
    std::string filesDir;
};

extern "C" {
// Fills the context from the activity; a missing Java class or object ends it there.
void LT_android_init(JavaVM* vm, jobject activity);
void LT_android_terminate();

// The VM is known from library load on.
void LT_android_set_VM(JavaVM* vm);
JavaVM* LT_android_get_VM();
LTAndroidContext* LT_android_get_context();
// Null on a thread that is not attached to the VM; it never attaches one.
JNIEnv* LT_android_get_current_JNIEnv();

// Lets Java end the application with a message.
void LT_android_throw(int code, const char* format, ...) __attribute__((format(printf, 2, 3)));
}
