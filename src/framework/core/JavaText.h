#pragma once

#include <jni.h>

#include <string>
#include <string_view>

// Where the framework's Java classes lie.
#define JAVA_PACKAGE "jp/co/wenara/lusset/lib/"

// The one way for texts to and from Java. The JNI's own UTF-8 calls garble characters beyond the
// basic plane, which names and chat have.
jstring toJavaText(JNIEnv* env, std::string_view text);
// Empty for a null text.
std::string fromJavaText(JNIEnv* env, jstring text);

// True when the last call of Java threw. The exception is printed and gone: it must not meet the
// next call.
bool clearJavaException(JNIEnv* env);
