/*
 * Opens Java's text dialog and keeps the callback until the entered text comes back, which is then
 * passed on in the main thread. There is room for one callback, so a second open() replaces the
 * first one's.
 */
#include "framework/platform/TextDialog.h"

#include <utility>

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_engine_TextDialog.h"

namespace {

const engine::JavaClass g_dialog("jp/co/wenara/engine/TextDialog");

TextDialog::Result g_result;

}  // namespace

void TextDialog::open(const TextDialogSettings& settings, const Result& result) {
    g_result = result;
    constexpr bool kIsShown = true;
    g_dialog.call("showEditTextDialog", settings.title, settings.text, settings.font,
                  settings.fontSize, settings.inputMode, settings.inputFlag, settings.returnType,
                  settings.maxLength, settings.font, settings.fontSize, settings.alignment,
                  settings.x, settings.y, settings.width, settings.height, settings.isGreyedOut,
                  settings.textColor, settings.placeholderColor, settings.dialogTextColor,
                  settings.dialogColor, kIsShown);
}

void TextDialog::close() {
    g_dialog.call("closeEditTextDialog");
}

void Java_jp_co_wenara_engine_TextDialog_nativeTextEntered(JNIEnv* env, jclass, jstring text) {
    // The text is copied right away, as the jstring is valid only during this call. The callback
    // is taken out before it runs, so it can open another dialog without its new callback being
    // lost.
    postToMainThread([text = fromJavaText(env, text)] { std::exchange(g_result, {})(text); });
}
