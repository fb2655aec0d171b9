#pragma once

#include "engine/Geometry.h"
#include "engine/Touch.h"

// Finds taps anywhere on a screen; a finger that moves doesn't tap.
class AnyTap {
public:
    void began(const engine::TouchSet& touches) {
        m_last = touches.front()->getLocation();
        m_isSteady = true;
    }
    void moved(const engine::TouchSet& touches) {
        const engine::Point place = touches.front()->getLocation();
        m_isSteady = m_isSteady && (place - m_last).length() < kSteady;
        m_last = place;
    }
    void ended() { m_isTapped = std::exchange(m_isSteady, false); }
    // Once for each tap.
    bool take() { return std::exchange(m_isTapped, false); }

private:
    static constexpr float kSteady = 2;

    engine::Point m_last;
    bool m_isSteady = false;
    bool m_isTapped = false;
};
