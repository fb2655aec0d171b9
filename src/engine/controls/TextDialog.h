#pragma once

#include <string>

#include "framework/core/FastDelegate.h"

namespace engine {

// What the phone's text dialog looks like and takes. Places and sizes are pixels from the top left.
struct TextDialogSettings {
    std::string title;
    std::string text;
    std::string font;
    float fontSize = 0;
    int inputMode = 0;
    int inputFlag = 4;
    int returnType = 0;
    // In characters; -1 sets no limit.
    int maxLength = -1;
    int alignment = 0;
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    bool isGreyedOut = true;
    // RGB, eight bits each.
    int textColor = 0xFFFFFF;
    int placeholderColor = 0xA6A6A6;
    int dialogTextColor = 0x000000;
    int dialogColor = 0xFFFFFF;
};

// The dialog in which the player types. The text comes to the main thread when the dialog closes,
// whoever closes it, unless the object that waits for it is gone.
class TextDialog {
public:
    using Result = FastDelegate1<const std::string&>;

    static void open(const TextDialogSettings& settings, const Result& result);
    static void close();
    // What the player has written, as the phone tells it.
    static void takeText(const std::string& text);
};

}  // namespace engine
