#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// What the phone's dialog for entering text is opened with. Places and lengths are pixels of the
// screen from the top left, colours 0xRRGGBB.
struct TextDialogSettings {
    std::string title;
    std::string text;
    std::string fontName;
    float fontSize = 0;
    int inputMode = 0;
    int inputFlag = 0;
    int returnType = 0;
    int maxLength = -1;
    int alignment = 0;
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    bool isGrayedOut = true;
    int textColor = 0xFFFFFF;
    int placeholderColor = 0xA6A6A6;
    int dialogTextColor = 0x000000;
    int dialogBackgroundColor = 0xFFFFFF;
};

// The phone's dialog for entering text; there is one at a time.
class TextDialog {
public:
    using Result = std::function<void(const std::string& text)>;

    // Opens it, in place of one that is open. The result comes on this thread, once.
    static void open(const TextDialogSettings& settings, Result result);
    // Asks the phone to end the editing.
    static void close();
    // The phone's answer.
    static void finish(const std::string& text);

    // What stands in for the phone, where there is none.
    struct Host {
        std::function<void(const TextDialogSettings&)> open;
        std::function<void()> close;
    };
    static void setHost(Host host);
};

}  // namespace engine
