/*
 * Declares the actions that move, scale, turn, fade or tint a node within a set duration, and one
 * that just waits. Those named To hold a goal, while those named By hold a change that counts from
 * wherever the node is at the start. What init() stores is kept for copy(), and the start values
 * are taken anew on each run, so an action can be repeated. MoveBy, FadeIn and FadeOut inherit
 * update() and differ in how they set the start and the goal.
 */
#pragma once

#include "engine/Color.h"
#include "engine/Geometry.h"
#include "engine/actions/Action.h"

namespace engine {

class MoveTo : public IntervalAction {
public:
    static MoveTo* create(float duration, const Point& position);

    bool init(float duration, const Point& position);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    MoveTo* copy() const override;

protected:
    Point m_start;
    // Fixed in a plain MoveTo, but set on each start in a MoveBy.
    Point m_end;
    // From start to goal, worked out once per start.
    Point m_delta;
};

class MoveBy : public MoveTo {
public:
    static MoveBy* create(float duration, const Point& delta);

    bool init(float duration, const Point& delta);
    void startWithTarget(Node* target) override;
    MoveBy* copy() const override;

private:
    // The distance as it was given. It is kept apart because m_end is overwritten on each start,
    // while copy() needs the original.
    Point m_by;
};

// Moves in so many arcs of the given height.
class JumpBy : public IntervalAction {
public:
    static JumpBy* create(float duration, const Point& delta, float height, int jumps);

    bool init(float duration, const Point& delta, float height, int jumps);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    JumpBy* copy() const override;

private:
    Point m_start;
    // The distance of all jumps together, not of each.
    Point m_delta;
    // How far the top of an arc lies from the straight path.
    float m_height = 0;
    int m_jumps = 0;
};

class ScaleTo : public IntervalAction {
public:
    static ScaleTo* create(float duration, float scale) { return create(duration, scale, scale); }
    static ScaleTo* create(float duration, float scaleX, float scaleY);

    bool init(float duration, float scaleX, float scaleY);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    ScaleTo* copy() const override;

private:
    // Points serve as pairs here: x and y are the two scale factors.
    Point m_start;
    Point m_end;
};

// Turns the shorter way.
class RotateTo : public IntervalAction {
public:
    static RotateTo* create(float duration, float degrees);

    bool init(float duration, float degrees);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    RotateTo* copy() const override;

private:
    float m_end = 0;
    float m_start = 0;
    // Signed, and at most half a turn either way.
    float m_delta = 0;
};

class RotateBy : public IntervalAction {
public:
    static RotateBy* create(float duration, float degrees);

    bool init(float duration, float degrees);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    RotateBy* copy() const override;

private:
    float m_start = 0;
    float m_delta = 0;
};

class FadeTo : public IntervalAction {
public:
    static FadeTo* create(float duration, uint8_t opacity);

    bool init(float duration, uint8_t opacity);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    FadeTo* copy() const override;

protected:
    // Opacities from 0 to 255, as floats because mix() calculates in them.
    float m_start = 0;
    float m_end = 0;
};

// From nothing to opaque, wherever the node stood.
class FadeIn : public FadeTo {
public:
    static FadeIn* create(float duration);

    void startWithTarget(Node* target) override;
    FadeIn* copy() const override;
};

// Starts from the opacity that the node has, unlike FadeIn, which sets its own start.
class FadeOut : public FadeTo {
public:
    static FadeOut* create(float duration);

    FadeOut* copy() const override;
};

class TintTo : public IntervalAction {
public:
    static TintTo* create(float duration, const Color3& color);

    bool init(float duration, const Color3& color);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    TintTo* copy() const override;

private:
    Color3 m_start;
    Color3 m_end;
};

// Leaves the node alone and just fills time, such as between two steps of a Sequence.
class Delay : public IntervalAction {
public:
    static Delay* create(float duration);

    bool init(float duration) { return initWithDuration(duration); }
    void update(float t) override {}
    Delay* copy() const override;
};

}  // namespace engine
