#pragma once

#include "ui/scene/RZNormalScene.h"

class RZPopupEditBox;

// The player enters the code of somebody whom he knows, and may ask him to become a friend.
class FriendSearchScene : public RZNormalScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void addForm();
    void search();

    RZPopupEditBox* m_code = nullptr;  // a child
};
