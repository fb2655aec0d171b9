/*
 * Implements the native method measure of a Java class with the engine's own text measuring, and
 * binds it to that class.
 */
#include "phone/TextMeasure.h"

#include <array>

#include "engine/Font.h"
#include "engine/JavaClass.h"
#include "jni/jp_co_wenara_lusset_lib_LTFontUtil.h"

namespace {

const engine::JavaClass g_fontUtil(JAVA_PACKAGE "LTFontUtil");

}  // namespace

jintArray Java_jp_co_wenara_lusset_lib_LTFontUtil_measure(JNIEnv* env, jclass, jstring text,
                                                          jstring font, jfloat size,
                                                          jfloat maxWidth) {
    const engine::TextMeasure measured =
        engine::measureText(fromJavaText(env, text),
                            {.face = fromJavaText(env, font), .size = size, .width = maxWidth});
    // Java can tell the numbers apart only by their position, so this order must stay as its
    // caller expects it.
    const std::array<jint, 3> values{measured.width, measured.height, measured.lines};
    const jintArray array = env->NewIntArray(values.size());
    env->SetIntArrayRegion(array, 0, values.size(), values.data());
    return array;
}

void registerTextMeasure() {
    // Name and signature must match the Java declaration, or RegisterNatives fails: two strings
    // and two floats go in, an int array comes out.
    JNINativeMethod method{
        const_cast<char*>("measure"),
        const_cast<char*>("(Ljava/lang/String;Ljava/lang/String;FF)[I"),
        reinterpret_cast<void*>(Java_jp_co_wenara_lusset_lib_LTFontUtil_measure)};
    engine::JniHelper::environment()->RegisterNatives(g_fontUtil.type(), &method, 1);
}
