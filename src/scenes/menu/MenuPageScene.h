#pragma once

#include "ui/scene/RZNormalScene.h"

// Who plays comes from the other menu. Who can't, or doesn't yet, comes from the title's.
enum class MenuRoad { InGame, Title };

// A screen behind one of the two menus, to which it leads back.
class MenuPageScene : public RZNormalScene {
protected:
    explicit MenuPageScene(MenuRoad road = MenuRoad::InGame) : m_road(road) {}

    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;

    MenuRoad road() const { return m_road; }
    // Background, header and footer, as that road has them.
    void addFrame();
    void openMenu();

private:
    const MenuRoad m_road;
};
