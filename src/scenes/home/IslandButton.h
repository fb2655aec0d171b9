#pragma once

#include <functional>

#include "engine/Layer.h"

namespace rzlayout {
class Layout;
}

// The home's way to the mining island. A flick upwards collects all that is ripe there; a finger
// that rests on it is told so.
class IslandButton : public engine::Layer {
public:
    struct Events {
        std::function<void()> tapped;
        std::function<void()> flung;
    };
    static IslandButton* create(Events events);
    bool init(Events events);
    using Layer::init;

    // Shows whether something is ripe on the island.
    void refresh();

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch*) override { letGo(); }
    void update(float dt) override;
    void onExit() override;

private:
    void letGo();
    void invite(const rzlayout::Layout* film, int loops);

    Events m_events;
    float m_held = -1;  // seconds; below 0 without a finger
    bool m_isResting = false;
    engine::Point m_start;
    // Children.
    engine::Node* m_button = nullptr;
    engine::Node* m_mark = nullptr;
    engine::Node* m_invitation = nullptr;  // only while something is ripe
};
