#pragma once

#include <functional>

#include "arenafight/data/Teams.h"
#include "engine/Layer.h"

class RZMenuItemSprite;

namespace arenafight {

class FightView;
struct Fighter;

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
    // In the lesson the fight goes its own way: who the enemies are can still be seen.
    static FightControls* create(FightView& view, Listener listener, bool isLesson = false);
    bool init(FightView& view, Listener listener, bool isLesson);
    using Layer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;

    // Closes the skill of a fighter who falls under the finger.
    void update(float dt) override;

private:
    RZMenuItemSprite* addButton(const std::string& picture, const engine::Point& place,
                                std::function<void()> tap);
    void addSpeed(const engine::Point& place);
    void changeSpeed();
    void showSpeed();
    void addEnemies();
    void press(FighterId id, const engine::Touch& touch);
    void showSkill(const Fighter& fighter);
    void letGo();

    FightView* m_view = nullptr;
    Listener m_listener;
    bool m_isFast = false;
    bool m_isLesson = false;
    FighterId m_pressed = NOBODY;
    // The finger that presses; others may rest on the screen as well.
    int m_finger = 0;
    // Children.
    RZMenuItemSprite* m_fast = nullptr;
    RZMenuItemSprite* m_slow = nullptr;
    RZMenuItemSprite* m_enemies = nullptr;
    engine::Node* m_skill = nullptr;
};

}  // namespace arenafight
