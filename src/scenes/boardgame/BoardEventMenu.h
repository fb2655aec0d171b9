#pragma once

#include <functional>

#include "engine/Node.h"
#include "framework/core/FastDelegate.h"
#include "ui/animation/UIAnimation.h"

class RZNormalScene;
namespace rzlayout {
class Layout;
}

// All that belongs to the event, around its areas: how long it runs, what can be won, and the
// buttons to the rest.
class BoardEventMenu : public engine::Node {
public:
    struct Content {
        bool isActive = true;
        // Nothing may lead the player away from his first choice of a league.
        bool isLesson = false;
        FastDelegate0 renew;  // makes the screen anew
    };
    static BoardEventMenu* create(RZNormalScene& screen, const Content& content);
    bool init(RZNormalScene& screen, const Content& content);
    using Node::init;

    void slideOut();

private:
    using Side = UIAnimation::kHorizontalLocation;

    void addReward();
    void addTimes();
    void addBonus();
    void addButtons();
    void addBoosts();
    void addExchange();
    void addExpedition();
    // Null when the button's picture is missing.
    Node* addButton(const rzlayout::Layout& layout, Side side, const std::function<void()>& action,
                    bool isGrey = false);
    void openRanking();
    void openReward();

    RZNormalScene* m_screen = nullptr;  // an ancestor
    Content m_content;
    // Children: what comes from either side, and from above.
    Node* m_reward = nullptr;
    Node* m_left = nullptr;
    Node* m_right = nullptr;
    Node* m_top = nullptr;
};
