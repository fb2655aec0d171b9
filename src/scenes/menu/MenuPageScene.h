#pragma once

#include "ui/scene/RZNormalScene.h"

// Where the player came from: the menu of the running game, or that of the title screen.
enum class MenuRoad { InGame, Title };

// A screen behind one of the two menus, to which it leads back.
class MenuPageScene : public RZNormalScene {
protected:
    explicit MenuPageScene(MenuRoad road = MenuRoad::InGame) : m_road(road) {}

    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;

    MenuRoad road() const { return m_road; }
    // Adds background, header and footer, as they are in the game or on the way from the title.
    void addFrame();
    void openMenu();

private:
    const MenuRoad m_road;
};
