#pragma once

#include "scenes/menu/MenuPageScene.h"

// Explains the ways by which an account comes to another device.
class AboutMoveScene : public MenuPageScene {
public:
    explicit AboutMoveScene(MenuRoad road) : MenuPageScene(road) {}

protected:
    void initAppearance() override;
    void backButtonPressed() override;
};
