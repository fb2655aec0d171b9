#pragma once

#include "engine/controls/EditBox.h"
#include "scenes/menu/MenuPageScene.h"

class RZPopupEditBox;

// Lets the player choose another name. That may finish an errand, whose gifts come first.
class ChangeUserNameScene : public MenuPageScene, private engine::EditBoxDelegate {
protected:
    void initAppearance() override;
    // Called when the name has changed and the player has seen the gifts.
    virtual void nameChanged();

    void showNamePopup();

private:
    void editBoxEditingDidEnd(engine::EditBox* box) override;
    void send();
    void showGifts();

    // Children.
    engine::Node* m_popup = nullptr;
    RZPopupEditBox* m_name = nullptr;
};
