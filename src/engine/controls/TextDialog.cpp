/*
 * Opens and closes the phone's text dialog through a Java class and hands the typed text to
 * whoever opened it. One result is kept at a time, so opening again replaces the one that waits.
 */
#include "engine/controls/TextDialog.h"

#include <utility>

#include "engine/JavaClass.h"

namespace engine {
namespace {

const JavaClass g_dialog("jp/co/wenara/engine/TextDialog");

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

void TextDialog::takeText(const std::string& text) {
    // The result is emptied before it is called, so a dialog opened during the call keeps its own.
    std::exchange(g_result, {})(text);
}

}  // namespace engine
