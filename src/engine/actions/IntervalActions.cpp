/*
 * Changes one property of a node over time. On each start an action notes the value that the node
 * has, and update() sets that start plus the whole change times t. As nothing builds on the frame
 * before, rounding errors do not add up and t may go back or beyond the ends. A copy gets just the
 * values given to create() and finds its own start when it runs.
 */
#include "engine/actions/IntervalActions.h"

#include <algorithm>
#include <cmath>

#include "engine/Node.h"

namespace engine {
namespace {

// Easings can lead t out of the range, so the value is clamped before the cast: from 0 to 255, t =
// 1.1 gives 280.5 and thus 255, where the bare cast would wrap round to 25.
uint8_t mix(float start, float end, float t) {
    return static_cast<uint8_t>(std::lround(std::clamp(start + (end - start) * t, 0.0f, 255.0f)));
}

// Null for a node that is not Tintable; fades and tints then leave it alone. The target must be
// set first, so callers run the base startWithTarget() before they ask.
Tintable* tintable(const Action* action) {
    return dynamic_cast<Tintable*>(action->getTarget());
}

}  // namespace

MoveTo* MoveTo::create(float duration, const Point& position) {
    return make<MoveTo>(duration, position);
}

bool MoveTo::init(float duration, const Point& position) {
    m_end = position;
    return initWithDuration(duration);
}

void MoveTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_start = target->getPosition();
    m_delta = m_end - m_start;
}

void MoveTo::update(float t) {
    getTarget()->setPosition(m_start + m_delta * t);
}

MoveTo* MoveTo::copy() const {
    return create(getDuration(), m_end);
}

MoveBy* MoveBy::create(float duration, const Point& delta) {
    return make<MoveBy>(duration, delta);
}

bool MoveBy::init(float duration, const Point& delta) {
    m_by = delta;
    return initWithDuration(duration);
}

// The goal has to be set first, because MoveTo derives m_delta from it. A node at x = 10 moved by
// 5 goes to 15, and to 20 if the action is started again.
void MoveBy::startWithTarget(Node* target) {
    m_end = target->getPosition() + m_by;
    MoveTo::startWithTarget(target);
}

MoveBy* MoveBy::copy() const {
    return create(getDuration(), m_by);
}

JumpBy* JumpBy::create(float duration, const Point& delta, float height, int jumps) {
    return make<JumpBy>(duration, delta, height, jumps);
}

bool JumpBy::init(float duration, const Point& delta, float height, int jumps) {
    m_delta = delta;
    m_height = height;
    m_jumps = jumps;
    return initWithDuration(duration);
}

void JumpBy::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_start = target->getPosition();
}

// The fraction of t * m_jumps is the place within the current arc, and 4 * x * (1 - x) is 0 at
// both ends and 1 in the middle. With 2 jumps of height 50, t = 0.125 gives 37.5 and t = 0.25 the
// full 50. At t = 1 the arc is 0, so the node lands on the straight line.
void JumpBy::update(float t) {
    const float inArc = std::fmod(t * m_jumps, 1.0f);
    const Point arc{0, m_height * 4 * inArc * (1 - inArc)};
    getTarget()->setPosition(m_start + m_delta * t + arc);
}

JumpBy* JumpBy::copy() const {
    return create(getDuration(), m_delta, m_height, m_jumps);
}

ScaleTo* ScaleTo::create(float duration, float scaleX, float scaleY) {
    return make<ScaleTo>(duration, scaleX, scaleY);
}

bool ScaleTo::init(float duration, float scaleX, float scaleY) {
    m_end = {scaleX, scaleY};
    return initWithDuration(duration);
}

void ScaleTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_start = {target->getScaleX(), target->getScaleY()};
}

void ScaleTo::update(float t) {
    const Point scale = m_start + (m_end - m_start) * t;
    getTarget()->setScaleX(scale.x);
    getTarget()->setScaleY(scale.y);
}

ScaleTo* ScaleTo::copy() const {
    return create(getDuration(), m_end.x, m_end.y);
}

RotateTo* RotateTo::create(float duration, float degrees) {
    return make<RotateTo>(duration, degrees);
}

bool RotateTo::init(float duration, float degrees) {
    m_end = degrees;
    return initWithDuration(duration);
}

void RotateTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_start = std::fmod(target->getRotation(), 360.0f);
    // Brings the difference into -180 to 180. From 350 to 10 it is 20 instead of -340, so the node
    // ends at 370, which looks the same as 10. The next start takes the full turn off again.
    m_delta = std::remainder(m_end - m_start, 360.0f);
}

void RotateTo::update(float t) {
    getTarget()->setRotation(m_start + m_delta * t);
}

RotateTo* RotateTo::copy() const {
    return create(getDuration(), m_end);
}

RotateBy* RotateBy::create(float duration, float degrees) {
    return make<RotateBy>(duration, degrees);
}

// The angle is not reduced, so 720 degrees are two full turns.
bool RotateBy::init(float duration, float degrees) {
    m_delta = degrees;
    return initWithDuration(duration);
}

void RotateBy::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_start = target->getRotation();
}

void RotateBy::update(float t) {
    getTarget()->setRotation(m_start + m_delta * t);
}

RotateBy* RotateBy::copy() const {
    return create(getDuration(), m_delta);
}

FadeTo* FadeTo::create(float duration, uint8_t opacity) {
    return make<FadeTo>(duration, opacity);
}

bool FadeTo::init(float duration, uint8_t opacity) {
    m_end = opacity;
    return initWithDuration(duration);
}

void FadeTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    const Tintable* node = tintable(this);
    m_start = node ? node->getOpacity() : 0;
}

void FadeTo::update(float t) {
    if (Tintable* node = tintable(this)) {
        node->setOpacity(mix(m_start, m_end, t));
    }
}

FadeTo* FadeTo::copy() const {
    // Loses nothing, as m_end came from a uint8_t.
    return create(getDuration(), static_cast<uint8_t>(m_end));
}

FadeIn* FadeIn::create(float duration) {
    return make<FadeIn>(duration, uint8_t{255});
}

void FadeIn::startWithTarget(Node* target) {
    FadeTo::startWithTarget(target);
    // Replaces the opacity that FadeTo has just read, so it must come after that call.
    m_start = 0;
    // At once, or the node would flash up in a frame that is drawn before the first step.
    update(0);
}

FadeIn* FadeIn::copy() const {
    return create(getDuration());
}

FadeOut* FadeOut::create(float duration) {
    return make<FadeOut>(duration, uint8_t{0});
}

FadeOut* FadeOut::copy() const {
    return create(getDuration());
}

TintTo* TintTo::create(float duration, const Color3& color) {
    return make<TintTo>(duration, color);
}

bool TintTo::init(float duration, const Color3& color) {
    m_end = color;
    return initWithDuration(duration);
}

void TintTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    if (const Tintable* node = tintable(this)) {
        m_start = node->getColor();
    }
}

// Each channel is mixed on its own; the opacity stays as it is.
void TintTo::update(float t) {
    if (Tintable* node = tintable(this)) {
        node->setColor(
            {mix(m_start.r, m_end.r, t), mix(m_start.g, m_end.g, t), mix(m_start.b, m_end.b, t)});
    }
}

TintTo* TintTo::copy() const {
    return create(getDuration(), m_end);
}

Delay* Delay::create(float duration) {
    return make<Delay>(duration);
}

Delay* Delay::copy() const {
    return create(getDuration());
}

}  // namespace engine
