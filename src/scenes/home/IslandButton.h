#pragma once

#include <functional>

#include "engine/Layer.h"

// The home's way to the mining island. A finger that rests on it and then leaves it upwards
// collects all that is ripe there.
class IslandButton : public engine::Layer {
public:
    struct Events {
        std::function<void()> tapped;
        std::function<void()> flung;
    };
    static IslandButton* create(Events events);
    bool init(Events events);
    using Layer::init;

    // Whether something is ripe.
    void refresh();

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch*) override { letGo(); }
    void update(float dt) override;
    void onExit() override;

private:
    void letGo();

    Events m_events;
    float m_held = -1;  // seconds; below 0 without a finger
    engine::Point m_start;
    // Children.
    engine::Node* m_button = nullptr;
    engine::Node* m_mark = nullptr;
};
