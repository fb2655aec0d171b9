#pragma once

#include "engine/Menu.h"

// The menu of every screen. While one follows a finger, the others take no touch.
class RZMenu : public engine::Menu {
public:
    static RZMenu* create(const std::vector<engine::MenuItem*>& items = {});
    static RZMenu* createWithItem(engine::MenuItem* item) { return create({item}); }

    // Switching the touch off drops the finger that the menu follows: its release reaches no item.
    void setTouchEnabled_ForTouched(bool isEnabled);

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;
    void onExit() override;
};

// The same, but the touches that it takes reach those below it too: for lists. A finger that moves
// their content presses nothing.
class RZMenuEX : public RZMenu {
public:
    static RZMenuEX* create(const std::vector<engine::MenuItem*>& items = {});
    static RZMenuEX* createWithItem(engine::MenuItem* item) { return create({item}); }

    void registerWithTouchDispatcher() override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;

private:
    engine::Point m_touchStart;
};
