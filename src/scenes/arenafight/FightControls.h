#pragma once

#include <functional>

#include "arenafight/data/Teams.h"
#include "engine/Layer.h"

class RZMenuItemSprite;

namespace arenafight {

class FightView;

// What the player can touch during a fight: buttons, the chips of his crew, which tell their
// skills, and his captain, who is sent by a swipe.
class FightControls : public engine::Layer {
public:
    struct Listener {
        std::function<void()> pause;
        std::function<void(bool isFast)> setFast;
        std::function<void()> skip;
        std::function<void()> sendCaptain;
    };
    static FightControls* create(FightView& view, Listener listener);
    bool init(FightView& view, Listener listener);
    using Layer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch*) override { letGo(); }
    void ccTouchCancelled(engine::Touch*) override { letGo(); }

private:
    RZMenuItemSprite* addButton(const std::string& picture, const engine::Point& place,
                                std::function<void()> tap);
    void addSpeed(const engine::Point& place);
    void changeSpeed();
    void showSpeed();
    void addEnemies();
    void showSkill(FighterId id);
    void letGo();

    FightView* m_view = nullptr;
    Listener m_listener;
    bool m_isFast = false;
    bool m_isAtCaptain = false;
    engine::Point m_began;
    // Children.
    RZMenuItemSprite* m_fast = nullptr;
    RZMenuItemSprite* m_slow = nullptr;
    engine::Node* m_skill = nullptr;
};

}  // namespace arenafight
