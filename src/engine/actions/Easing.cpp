/*
 * Bends the time of another interval action: Easing lasts as long as the action it holds and sends
 * t through a curve before passing it on. The curves share one signature, so that a plain function
 * pointer can hold them; those that make no use of the rate get 0. The Ease structs just pair
 * Easing with a curve.
 */
#include "engine/actions/Easing.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float kOvershoot = 1.70158f;

float in(float t, float rate) {
    return std::pow(t, rate);
}

float out(float t, float rate) {
    return std::pow(t, 1 / rate);
}

// With rate 2, t = 0.25 gives 0.125 and t = 0.75 gives 0.875.
float inOut(float t, float rate) {
    return t < 0.5f ? 0.5f * std::pow(2 * t, rate) : 1 - 0.5f * std::pow(2 - 2 * t, rate);
}

float sineOut(float t, float) {
    return std::sin(t * std::numbers::pi_v<float> / 2);
}

// Below zero until t is about 0.63; t = 0.5 gives about -0.09.
float backIn(float t, float) {
    return t * t * ((kOvershoot + 1) * t - kOvershoot);
}

float backOut(float t, float rate) {
    return 1 - backIn(1 - t, rate);
}

// Four falls, each from a lower height.
float bounceOut(float t, float) {
    // The square of 2.75, so that the first fall reaches 1 just at t = 1 / 2.75.
    constexpr float kGravity = 7.5625f;
    if (t < 1 / 2.75f) {
        return kGravity * t * t;
    }
    // The turning point of each parabola and its value there. The second one rises by 0.25 on both
    // sides of 0.75 and so meets its neighbours at 1.
    const auto [middle, floor] = t < 2 / 2.75f      ? std::pair(1.5f / 2.75f, 0.75f)
                                 : t < 2.5f / 2.75f ? std::pair(2.25f / 2.75f, 0.9375f)
                                                    : std::pair(2.625f / 2.75f, 0.984375f);
    return kGravity * (t - middle) * (t - middle) + floor;
}

}  // namespace

Easing* Easing::create(IntervalAction* action, Curve curve, float rate) {
    return make<Easing>(action, curve, rate);
}

bool Easing::init(IntervalAction* action, Curve curve, float rate) {
    m_action = action;
    m_curve = curve;
    m_rate = rate;
    return action && initWithDuration(action->getDuration());
}

void Easing::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_action->startWithTarget(target);
}

// The ends 0 and 1 are passed on exactly, which matters because Sequence and Repeat compare t with
// 1 to finish.
void Easing::update(float t) {
    // Beyond the ends, where another easing may lead, time runs straight on.
    m_action->update(t > 0 && t < 1 ? m_curve(t, m_rate) : t);
}

void Easing::stop() {
    m_action->stop();
    IntervalAction::stop();
}

Easing* Easing::copy() const {
    return create(m_action->copy(), m_curve, m_rate);
}

Easing* EaseIn::create(IntervalAction* action, float rate) {
    return Easing::create(action, in, rate);
}

Easing* EaseOut::create(IntervalAction* action, float rate) {
    return Easing::create(action, out, rate);
}

Easing* EaseInOut::create(IntervalAction* action, float rate) {
    return Easing::create(action, inOut, rate);
}

Easing* EaseSineOut::create(IntervalAction* action) {
    return Easing::create(action, sineOut, 0);
}

Easing* EaseBackIn::create(IntervalAction* action) {
    return Easing::create(action, backIn, 0);
}

Easing* EaseBackOut::create(IntervalAction* action) {
    return Easing::create(action, backOut, 0);
}

Easing* EaseBounceOut::create(IntervalAction* action) {
    return Easing::create(action, bounceOut, 0);
}

}  // namespace engine
