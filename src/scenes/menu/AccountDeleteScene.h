#pragma once

#include "scenes/menu/MenuPageScene.h"

// Warns the player and leads to the page on which he can delete his account.
class AccountDeleteScene : public MenuPageScene {
protected:
    void backButtonPressed() override;
    void initAppearance() override;
};
