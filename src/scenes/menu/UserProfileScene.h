#pragma once

#include "scenes/menu/MenuPageScene.h"

// What the player shows of himself to others.
class UserProfileScene : public MenuPageScene {
protected:
    void initAppearance() override;
};
