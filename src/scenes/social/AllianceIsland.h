/*
 * Declares a scrolling layer that shows an alliance's members and reports which of them was
 * tapped. The layer listens to its own scroll view: touches go on to m_buttons, and scrolling
 * updates the arrows.
 */
#pragma once

#include <functional>
#include <vector>

#include "data/social/Alliance.h"
#include "engine/Layer.h"
#include "framework/ui/scroll/WNScrollView.h"
#include "ui/widgets/ScrolledButtons.h"

// The island on which the members of an alliance stand, wider than the screen.
class AllianceIsland : public engine::Layer, public lussetApp::ui::WNScrollEventListener {
public:
    using Tapped = std::function<void(const AllianceMember& member)>;

    static AllianceIsland* create(const std::vector<AllianceMember>& members, Tapped tapped);
    bool init(const std::vector<AllianceMember>& members, Tapped tapped);
    using Layer::init;

    void scrollViewDidScroll(lussetApp::ui::WNScrollView* view) override;
    void scrollViewTouchBegan(engine::Touch* touch) override { m_buttons.touchBegan(*touch); }
    void scrollViewTouchEnded(engine::Touch* touch) override { m_buttons.touchEnded(*touch); }
    void scrollViewTouchCancelled(engine::Touch*) override { m_buttons.touchCancelled(); }
    void scrollViewTouchForceCancelled() override { m_buttons.touchCancelled(); }

private:
    engine::Node* createMember(const AllianceMember& member);

    // Gets its touches only through the scroll view's events, so a cancelled touch, forced or not,
    // has to be passed on as well, or a button would stay pressed.
    ScrolledButtons m_buttons;
    // Children.
    lussetApp::ui::WNScrollView* m_view = nullptr;
    engine::Node* m_left = nullptr;  // arrows
    engine::Node* m_right = nullptr;
};
