/*
 * Keeps both teams in view by moving and scaling one node and lifting another, and zooms in on one
 * fighter when asked. Each tick eases towards the span of the standing fighters, plays a timed
 * move between two stored views, or holds still. moveIn ends in holding, and only moveOut leads
 * back to following.
 */
#include "scenes/arenafight/Camera.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"

namespace arenafight {
namespace {

constexpr float kMiddle = 160;
constexpr float kRise = 0.18f;
constexpr float kLargest = 1.1f;
constexpr float kLargestWithBoss = 0.9f;

struct Span {
    float left;
    float right;

    float middle() const { return (left + right) / 2; }
    float scale(float largest) const {
        constexpr float kScreen = 320;
        constexpr float kMargin = 100;
        constexpr float kSmallest = 0.6f;
        // 300 apart gives 320 / 400 = 0.8; 100 apart would give 1.6 and is held at the largest.
        return std::clamp(kScreen / (std::abs(left - right) + kMargin), kSmallest, largest);
    }
};

// Between those of both teams who are seen furthest back.
std::optional<Span> spanOf(const FightView& view) {
    constexpr float kRightEdge = 864;
    // Starts inside out, so that the first fighter found on each side replaces its edge. Left may
    // exceed right once the teams have passed each other.
    Span span{kRightEdge, 0};
    PerTeam<bool> isThere;
    for (const Figure* const figure : view.all<Figure>()) {
        const Team team = figure->fighter().team;
        const float x = std::clamp(figure->place().x, 0.0f, kRightEdge);
        if (figure->fighter().stands()) {
            isThere[team] = true;
            team == Team::Own ? span.left = std::min(span.left, x)
                              : span.right = std::max(span.right, x);
        }
    }
    return isThere.own && isThere.other ? std::optional(span) : std::nullopt;
}

float liftFor(float scale) {
    constexpr float kLift = 75;
    return std::max(0.0f, (1 - scale) * kLift);
}

}  // namespace

Camera::View Camera::seen() const {
    return {m_node->getPosition(), m_node->getScale(), m_scroll->getPositionY()};
}

void Camera::show(const View& view) {
    m_node->setPosition(view.place);
    m_node->setScale(view.scale);
    m_scroll->setPositionY(view.lift);
}

void Camera::tick(const FightView& view) {
    if (m_mode == Mode::Follows) {
        follow(view);
    } else if (m_mode == Mode::Moves) {
        // Slow at both ends.
        const float done = static_cast<float>(++m_tick) / static_cast<float>(m_ticks);
        // In a move of 16 ticks the 4th gives about 0.15, the 8th 0.5 and the last 1, so the
        // target is reached before the mode changes.
        const float share = (1 - std::cos(done * std::numbers::pi_v<float>)) / 2;
        const auto between = [share](float from, float to) { return from + (to - from) * share; };
        show({{between(m_from.place.x, m_to.place.x), between(m_from.place.y, m_to.place.y)},
              between(m_from.scale, m_to.scale),
              between(m_from.lift, m_to.lift)});
        m_mode = m_tick < m_ticks ? Mode::Moves : m_next;
    }
}

void Camera::follow(const FightView& view) {
    constexpr float kZoom = 0.1f;
    constexpr float kPan = 0.4f;
    const std::optional<Span> span = spanOf(view);
    if (!span) {
        return;
    }
    const bool hasBoss = view.fight().mode.game == GameMode::ArenaEvent;
    const View old = seen();
    const float scale =
        old.scale + (span->scale(hasBoss ? kLargestWithBoss : kLargest) - old.scale) * kZoom;
    // The point now shown at the middle. It goes 0.4 of the way to the middle of the span, and x
    // is then worked out for the new scale, so that zooming alone doesn't shift it.
    const float centre = (kMiddle - old.place.x) / old.scale;
    const float x = kMiddle - (centre + (span->middle() - centre) * kPan) * scale;
    show({{x, kRise * x * scale}, scale, liftFor(scale)});
}

void Camera::start(const View& to, int ticks, Mode next) {
    m_mode = Mode::Moves;
    m_next = next;
    m_from = seen();
    m_to = to;
    m_tick = 0;
    m_ticks = ticks;
}

void Camera::moveIn(const Fighter& fighter) {
    constexpr int kTicks = 16;
    constexpr float kScale = 2;
    constexpr std::array<float, 5> kHeights{30, 45, 60, 70, 80};
    constexpr float kHeight = 200;
    const float x = fighter.team == Team::Own ? 140 : 500;
    // unitSize has to be 1 to 5 here.
    const float raised =
        fighter.place.y + kHeights[static_cast<size_t>(fighter.description->unitSize) - 1];
    // An own fighter at 100 gives 70 - 200 = -130, which shows him at 100 * 2 - 130 = 70.
    start({{x / kScale - fighter.place.x * kScale, kHeight / kScale - raised * kScale},
           kScale,
           m_scroll->getPositionY()},
          kTicks, Mode::Holds);
}

void Camera::moveOut(const FightView& view) {
    constexpr int kTicks = 4;
    // m_next is Holds from moveIn on, even while that move still runs, so this can cut it short.
    // Once the way out has begun, a second call changes nothing.
    if (m_next != Mode::Holds) {
        return;
    }
    if (const std::optional<Span> span = spanOf(view)) {
        const float scale = span->scale(kLargest);
        const float x = kMiddle - span->middle() * scale;
        start({{x, kRise * x * scale}, scale, liftFor(scale)}, kTicks, Mode::Follows);
    } else {
        // Without a span there is no target; follow then leaves the view alone until both teams
        // have someone standing.
        m_mode = m_next = Mode::Follows;
    }
}

}  // namespace arenafight
