#pragma once

#include <string>

#include "engine/Node.h"

class RZPopupEditBox;
class RZPopupWindow;
class TapAction;

// A popup into which the player types something.
class InputPopup : public engine::Node {
public:
    bool init() override;

    // For a text of at most so many characters.
    void createEditBox(int maxLength);
    // Empty without a box.
    std::string getEditBoxText() const;
    void setEditBoxText(const std::string& text);

protected:
    // Children.
    RZPopupWindow* m_window = nullptr;
    RZPopupEditBox* m_editBox = nullptr;
};

// For codes.
class CodeEnterPopup : public InputPopup {
public:
    static CodeEnterPopup* create();

    void setup(const std::string& message, int maxLength, const TapAction& entered);
};
