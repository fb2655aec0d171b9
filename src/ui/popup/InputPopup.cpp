/*
 * Popups with a field for typing. init makes the window, createEditBox puts the field into it, and
 * the code popup's setup adds button, field and message in that order before it fits the height.
 * The window must therefore exist before the other steps.
 */
#include "ui/popup/InputPopup.h"

#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr engine::Size kInputSize{303, 200};

}  // namespace

bool InputPopup::init() {
    m_window = RZPopupWindow::createDecorationPopup(kInputSize);
    addChild(m_window);
    return true;
}

void InputPopup::createEditBox(int maxLength) {
    // If the box can't be created, the window goes without it: reading the text then gives an
    // empty string and setting it does nothing.
    m_editBox = RZPopupEditBox::create();
    if (m_editBox) {
        m_editBox->setMaxLength(maxLength);
        m_editBox->setInputMode(engine::InputMode::SingleLine);
        // Keeps the phone's keyboard from learning what is typed.
        m_editBox->setInputFlag(engine::InputFlag::Sensitive);
        m_window->addItem(m_editBox);
    }
}

std::string InputPopup::getEditBoxText() const {
    return m_editBox ? m_editBox->getText() : std::string();
}

void InputPopup::setEditBoxText(const std::string& text) {
    if (m_editBox) {
        m_editBox->setText(text);
    }
}

CodeEnterPopup* CodeEnterPopup::create() {
    return engine::make<CodeEnterPopup>();
}

void CodeEnterPopup::setup(const std::string& message, int maxLength, const TapAction& entered) {
    m_window->addHeight(RZPopupWindow::MARGIN);
    m_window->addYesButton(entered);
    m_window->addHeight(RZPopupWindow::MARGIN);
    createEditBox(maxLength);
    m_window->addHeight(RZPopupWindow::MARGIN);
    m_window->addLabel(message);
    m_window->addHeight(RZPopupWindow::MARGIN);
    m_window->resizeHeight();
}
