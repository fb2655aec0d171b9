/*
 * Holds a value and two drawn lengths, the bar and its trail, which tick() brings to the value
 * after a pause. moveTo() sets the new goal and startAt() jumps to it. All values are kept from 0
 * to 1 and become percent only in draw().
 */
#include "battle/bars/Gauge.h"

#include <algorithm>
#include <cmath>

#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr int kPause = 19;

}  // namespace

engine::ProgressTimer* createGaugeBar(const std::string& picture) {
    auto* bar = engine::ProgressTimer::create(UtilityForLayout::safeCreateForCCSprite(picture));
    bar->setMidpoint({0, 0});
    bar->setBarChangeRate({1, 0});
    return bar;
}

Gauge::Gauge(engine::ProgressTimer* bar, engine::ProgressTimer* trail, GaugePace pace)
    : m_bar(bar), m_trail(trail), m_pace(pace) {
    draw();
}

void Gauge::addTo(engine::Node& node) {
    node.addChild(m_trail);
    node.addChild(m_bar);
}

void Gauge::startAt(float value) {
    m_value = m_shown = m_trailing = std::clamp(value, 0.0f, 1.0f);
    m_pause = 0;
    draw();
}

void Gauge::moveTo(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == m_value) {
        return;
    }
    // The change is measured from where the movement visibly stands: the trail's end if the bar
    // has arrived, else the bar's. From a resting 1 to 0.2 the step is 0.1, so the trail needs
    // about eight ticks after the pause.
    if (m_pace.isByEighths) {
        const float end = m_shown == m_value ? m_trailing : m_shown;
        m_pace.growth = m_pace.fall = std::abs(value - end) / 8;
        m_shown = end;
        m_trailing = std::max(end, value);
    }
    m_value = value;
    m_pause = kPause;
    m_shown = std::min(m_shown, value);
    draw();
}

void Gauge::tick() {
    if (m_pause > 0) {
        --m_pause;
    } else if (isMoving()) {
        // Both are limited by their goal and so land on it exactly, which isMoving() relies on
        // when it compares floats.
        m_shown = std::min(m_value, m_shown + m_pace.growth);
        // The trail ends where the bar does; by eighths it also shows what is still to fill.
        m_trailing = std::max(m_pace.isByEighths ? m_value : m_shown, m_trailing - m_pace.fall);
        draw();
    }
}

void Gauge::draw() {
    m_bar->setPercentage(m_shown * 100);
    m_trail->setPercentage(m_trailing * 100);
}

}  // namespace Quest
