/*
 * Carries text across the JNI as UTF-16 and clears exceptions that a Java call left pending.
 */
#include "framework/core/JavaText.h"

#include "framework/core/Utf8.h"

jstring toJavaText(JNIEnv* env, std::string_view text) {
    const std::u16string wide = utf8ToUtf16(text);
    return env->NewString(reinterpret_cast<const jchar*>(wide.data()),
                          static_cast<jsize>(wide.size()));
}

std::string fromJavaText(JNIEnv* env, jstring text) {
    if (!text) {
        return {};
    }
    // The length counts UTF-16 units, so a character beyond the basic plane takes two.
    std::u16string wide(static_cast<size_t>(env->GetStringLength(text)), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(wide.size()),
                         reinterpret_cast<jchar*>(wide.data()));
    return utf16ToUtf8(wide);
}

bool clearJavaException(JNIEnv* env) {
    if (!env->ExceptionCheck()) {
        return false;
    }
    // Printed first, since nothing is left to describe after the clear.
    env->ExceptionDescribe();
    env->ExceptionClear();
    return true;
}
