/*
 * Builds a password prompt from the bottom up, with the Yes button first, then the edit box and
 * the label above it. Pressing Yes hands the layer itself to the callback, which can read the text
 * with getInputPassword() or clear it with resetPassword().
 */
#include "ui/popup/PasswordLockLayer.h"

#include "text/password_lock.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

PasswordLockLayer* PasswordLockLayer::create(std::function<void(PasswordLockLayer&)> entered) {
    PasswordLockLayer* layer = engine::make<PasswordLockLayer>();
    RZPopupWindow* window = layer->m_window;
    window->addHeight(2 * RZPopupWindow::MARGIN);
    window->addYesButton([layer, entered = std::move(entered)] {
        if (entered) {
            entered(*layer);
        }
    });
    window->addHeight(RZPopupWindow::MARGIN);
    layer->createEditBox(MAX_LENGTH);
    layer->m_editBox->setInputMode(engine::InputMode::SingleLine);
    layer->m_editBox->setInputFlag(engine::InputFlag::Sensitive);
    window->addHeight(RZPopupWindow::MARGIN);
    window->addLabel(rzresource::password_lock::ENTER_PASSWORD);
    window->addHeight(RZPopupWindow::MARGIN);
    window->resizeHeight();
    // The edit box is placed only after resizeHeight(), when the window has its final height.
    layer->m_editBox->updateEditBoxPosition();
    return layer;
}

void PasswordLockLayer::resetPassword() {
    m_editBox->setText("");
}
