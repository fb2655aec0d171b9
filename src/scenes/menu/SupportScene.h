#pragma once

#include "scenes/menu/MenuPageScene.h"

// The way to the support page, with the id that it asks for.
class SupportScene : public MenuPageScene {
public:
    explicit SupportScene(MenuRoad road) : MenuPageScene(road) {}

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void copyId();
};
