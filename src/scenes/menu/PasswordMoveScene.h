#pragma once

#include "data/account/AccountRequests.h"
#include "engine/controls/EditBox.h"
#include "scenes/menu/MenuPageScene.h"

class RZPopupEditBox;

// Takes over an account by the id and the password that its device has shown.
class PasswordMoveScene : public MenuPageScene, private engine::EditBoxDelegate {
public:
    explicit PasswordMoveScene(MenuRoad road) : MenuPageScene(road) {}

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void editBoxEditingDidEnd(engine::EditBox* box) override;
    RZPopupEditBox* createBox(engine::InputMode mode);
    void send();
    void cancel();
    void leave();
    void showAccount(const AccountRequests::Account& account);

    // Children.
    RZPopupEditBox* m_code = nullptr;
    RZPopupEditBox* m_password = nullptr;
};
