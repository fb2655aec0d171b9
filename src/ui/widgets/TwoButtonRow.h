#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"

class RZCommonButton;

// A setting with two values: its name, and a button for each value, of which the chosen one looks
// lit. Both take taps, unless it is fixed.
class TwoButtonRow : public engine::Node {
public:
    struct Texts {
        std::string caption;
        std::string first;
        std::string second;
    };
    struct Look {
        float width = 0;
        int priority = -128;
        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_16;
        bool isFixed = false;  // only shows the value
        float firstShift = 0;  // to the right, for long captions
    };
    using Changed = std::function<void(bool isFirstChosen)>;

    static TwoButtonRow* create(const Texts& texts, bool isFirstChosen, const Changed& changed,
                                const Look& look);
    // "ON" and "OFF".
    static TwoButtonRow* createOnOff(const std::string& caption, bool isOn, const Changed& changed,
                                     const Look& look);

    bool init(const Texts& texts, bool isFirstChosen, const Changed& changed, const Look& look);
    using Node::init;

    // Silently, as when a server says otherwise.
    void choose(bool isFirstChosen);

private:
    // In menus of their own.
    RZCommonButton* m_first = nullptr;
    RZCommonButton* m_second = nullptr;
    Changed m_changed;
    bool m_isFixed = false;
};
