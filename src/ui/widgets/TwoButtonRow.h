#pragma once

#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"
#include "ui/widgets/TapAction.h"

class RZCommonButton;

// A setting with two values: its name, and a button for each value, of which the chosen one looks
// lit. Both take taps; their actions change the setting and then call choose().
class TwoButtonRow : public engine::Node {
public:
    struct Choice {
        std::string text;
        TapAction action;
    };
    struct Look {
        float width = 0;
        int priority = -128;
        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_16;
    };

    static TwoButtonRow* create(const std::string& caption, const Choice& first,
                                const Choice& second, bool isFirstChosen, const Look& look);
    // "ON" and "OFF".
    static TwoButtonRow* createOnOff(const std::string& caption, const TapAction& on,
                                     const TapAction& off, bool isOn, const Look& look);

    bool init(const std::string& caption, const Choice& first, const Choice& second,
              bool isFirstChosen, const Look& look);
    using Node::init;

    void choose(bool isFirstChosen);

private:
    // In menus of their own.
    RZCommonButton* m_first = nullptr;
    RZCommonButton* m_second = nullptr;
};
