#pragma once

#include <initializer_list>
#include <vector>

#include "engine/Color.h"
#include "engine/Layer.h"

namespace engine {

class MenuItem;

// Takes touches for its items: the one under the finger is selected, and activated when the finger
// leaves the screen over it. It stands at the window's centre unless it is moved, and hands its
// colour and opacity to the items.
class Menu : public Layer, public Tintable {
public:
    static Menu* create();
    static Menu* create(std::initializer_list<MenuItem*> items);
    static Menu* createWithItems(const std::vector<MenuItem*>& items);

    Menu();
    ~Menu() override;
    bool init() override;
    virtual bool initWithItems(const std::vector<MenuItem*>& items);

    bool isEnabled() const { return m_isEnabled; }
    virtual void setEnabled(bool isEnabled) { m_isEnabled = isEnabled; }

    // Side by side around the menu's position.
    void alignItemsHorizontally(float padding = 5);

    Color3 getColor() const override { return m_color; }
    void setColor(const Color3& color) override;
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override;

    void registerWithTouchDispatcher() override;
    bool ccTouchBegan(Touch* touch) override;
    void ccTouchMoved(Touch* touch) override;
    void ccTouchEnded(Touch* touch) override;
    void ccTouchCancelled(Touch* touch) override;
    void onExit() override;

protected:
    enum class State { Waiting, Tracking };
    State getState() const { return m_state; }
    // Forgets the finger; the selected item stays as it looks.
    void setState(State state) { m_state = state; }
    MenuItem* getSelectedItem() const;
    // The enabled, visible item under the finger, or null.
    MenuItem* itemForTouch(Touch* touch) const;
    void forgetTouches() override { setState(State::Waiting); }

private:
    static bool agrees(MenuItem* item, Touch* touch);
    void unselect();

    State m_state = State::Waiting;
    bool m_isEnabled = true;
    Color3 m_color;
    uint8_t m_opacity = 255;
    Ref<MenuItem> m_selected;
};

}  // namespace engine
