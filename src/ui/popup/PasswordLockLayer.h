#pragma once

#include <functional>

#include "ui/popup/InputPopup.h"

// Asks for a password. What it opens is its owner's business.
class PasswordLockLayer : public InputPopup {
public:
    static constexpr int MAX_LENGTH = 50;

    static PasswordLockLayer* create(std::function<void(PasswordLockLayer&)> entered);

    std::string getInputPassword() const { return getEditBoxText(); }
    void resetPassword();
};
