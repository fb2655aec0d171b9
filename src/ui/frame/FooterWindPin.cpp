/*
 * Shows a pin and its glow as two animations at the same centre, and tells whether a point touches
 * it. Either animation may be missing, and the methods that use it then do nothing.
 */
#include "ui/frame/FooterWindPin.h"

#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/footer_deck.h"

namespace {

constexpr engine::Size kTouchSize{52, 35};

}  // namespace

FooterWindPin* FooterWindPin::create() {
    return engine::make<FooterWindPin>();
}

bool FooterWindPin::init() {
    const engine::Point center = rzlayout::footer_deck::WINDPIN.getCenterPoint();
    const auto add = [&](const char* file, int loop) {
        RZSSPlayer* const player = RZSSPlayer::create(file, loop);
        if (player) {
            player->setPosition(center);
            addChild(player);
        }
        return player;
    };
    m_pin = add("common_windpin.ssd", 0);
    m_glow = add("common_windpin_effect.ssd", 1);
    // The glow stays suspended until someone asks for it.
    setGlowing(false);
    return true;
}

bool FooterWindPin::contains(const engine::Point& point) const {
    const engine::Point center = rzlayout::footer_deck::WINDPIN.getCenterPoint();
    // The box lies around the layout's centre, whatever the animations measure. For a centre of
    // (100, 50) it reaches from 74 to 126 across and from 32.5 to 67.5 upwards.
    return engine::Rect(center.x - kTouchSize.width / 2, center.y - kTouchSize.height / 2,
                        kTouchSize.width, kTouchSize.height)
        .contains(point);
}

void FooterWindPin::playTouch() {
    if (m_pin) {
        UIAnimation::buttonPushAction(m_pin);
    }
}

void FooterWindPin::setGlowing(bool isGlowing) {
    if (m_glow) {
        // Stopped in both cases, so a glow that is turned on again is played anew.
        m_glow->stop();
        m_glow->setSuspend(!isGlowing);
        if (isGlowing) {
            m_glow->play();
        }
    }
}
