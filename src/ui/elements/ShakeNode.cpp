/*
 * Moves a node by offsets that tick() works out step by step, in cycles with pauses before them.
 * m_offset is the part of the node's position that comes from the shake; moveTo() adds just the
 * difference to the new offset, so other movement of the node is kept, and rest() takes the offset
 * back to zero. start() stops the old shake first, and one that doesn't repeat stops itself.
 */
#include "ui/elements/ShakeNode.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>

namespace {

constexpr int kShortestSweep = 4;

int randomBelow(int limit) {
    return static_cast<int>(arc4random_uniform(static_cast<uint32_t>(limit)));
}

// Out, back over the other side, and home again.
int sweep(int last, int tick, int duration, int width) {
    if (tick >= duration) {
        return 0;
    }
    // A quarter of the duration covers the width. Width 10 in 8 ticks gives steps of 5: 5, 10, 5,
    // 0, -5, -10, -5, 0.
    const float step = std::abs(width) / (duration / 4.0f);
    const bool isOutward = tick < duration / 4.0f || tick >= duration * 3 / 4.0f;
    const int direction = isOutward == (width > 0) ? 1 : -1;
    if (step >= 1) {
        return static_cast<int>(last + direction * step);
    }
    // Steps below one point would be lost in whole numbers, so a full point is moved every few
    // ticks: width 1 in 8 ticks gives 0.5, a move every second tick.
    return tick % static_cast<int>(1 / step) == 0 ? last + direction : last;
}

int offsetOf(ShakeType type, int last, int tick, int duration, int width) {
    const int sign = tick % 2 == 0 ? 1 : -1;
    if (width == 0) {
        return 0;
    }
    switch (type) {
    case ShakeType::Alternate: return sign * width;
    case ShakeType::RandomAlternate:
        return sign * (width > 0 ? 1 : -1) * randomBelow(std::abs(width));
    // For width 5 this runs from -5 to 4.
    case ShakeType::RandomAround: return randomBelow(2 * std::abs(width)) - std::abs(width);
    case ShakeType::RandomOneSided: return (width > 0 ? 1 : -1) * randomBelow(std::abs(width));
    case ShakeType::Sweep: return sweep(last, tick, duration, width);
    default: return 0;
    }
}

}  // namespace

void ShakeNode::start(engine::Node* node, const Shake& shake,
                      const std::vector<engine::Ref<engine::Node>>& held) {
    stop();
    const bool isLongEnough = std::all_of(shake.durations.begin(), shake.durations.end(),
                                          [](int duration) { return duration > 0; });
    // offsetAt() divides by the duration and picks it by a remainder, so neither an empty list nor
    // a zero may get through.
    if (shake.durations.empty() || !isLongEnough) {
        return;
    }
    m_node = node;
    m_held = held;
    m_shake = shake;
    if (shake.type == ShakeType::Sweep) {
        for (int& duration : m_shake.durations) {
            duration = std::max(duration, kShortestSweep);
        }
    }
    m_isWaiting = true;
}

void ShakeNode::stop() {
    // Has to come first: without the node the offset could not be taken back.
    rest();
    m_node = nullptr;
    m_held.clear();
    m_cycle = 0;
    m_waited = 0;
    m_tick = 0;
}

void ShakeNode::suspend() {
    m_isSuspended = true;
    rest();
}

void ShakeNode::tick() {
    if (!m_node || m_isSuspended) {
        return;
    }
    if (m_isWaiting) {
        const auto& pauses = m_shake.pauses;
        if (!pauses.empty() && m_waited < pauses[m_cycle % pauses.size()]) {
            ++m_waited;
            return;
        }
        m_isWaiting = false;
        m_tick = 0;
    }
    const int duration = m_shake.durations[m_cycle % m_shake.durations.size()];
    // The end counts too: a duration of 8 gives the ticks 0 to 8, and the call after that ends the
    // cycle.
    if (m_tick <= duration) {
        moveTo(offsetAt(m_tick++));
        return;
    }
    if (!m_shake.repeats) {
        stop();
        return;
    }
    rest();
    ++m_cycle;
    m_waited = 0;
    m_isWaiting = true;
}

engine::Point ShakeNode::offsetAt(int tick) {
    const int duration = m_shake.durations[m_cycle % m_shake.durations.size()];
    const auto along = [&](float last, int width) {
        const int offset = offsetOf(m_shake.type, static_cast<int>(last), tick, duration, width);
        if (!m_shake.fades) {
            return static_cast<float>(offset);
        }
        // A quarter of a sine wave fades it out: halfway, an offset of 10 is left with 7.
        const float left = 1 - static_cast<float>(tick) / duration;
        return std::trunc(std::sin(left * std::numbers::pi_v<float> / 2) * offset);
    };
    const float x = along(m_offset.x, m_shake.width);
    return {x, along(m_offset.y, m_shake.height)};
}

void ShakeNode::moveTo(const engine::Point& offset) {
    if (!m_node) {
        return;
    }
    const engine::Point step = offset - m_offset;
    m_offset = offset;
    m_node->setPosition(m_node->getPosition() + step);
    for (const auto& held : m_held) {
        held->setPosition(held->getPosition() - step);
    }
}
