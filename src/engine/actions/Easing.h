#pragma once

#include "engine/actions/Action.h"

namespace engine {

// Runs another action with its time bent.
class Easing : public IntervalAction {
public:
    using Curve = float (*)(float t, float rate);

    static Easing* create(IntervalAction* action, Curve curve, float rate);

    bool init(IntervalAction* action, Curve curve, float rate);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    void stop() override;
    Easing* copy() const override;

private:
    Ref<IntervalAction> m_action;
    Curve m_curve = nullptr;
    float m_rate = 1;
};

// t to the power of the rate; rates below 1 are usual.
struct EaseIn {
    static Easing* create(IntervalAction* action, float rate);
};
// t to the power of 1 / rate, so a rate of 0.5 starts slowly.
struct EaseOut {
    static Easing* create(IntervalAction* action, float rate);
};
// Both halves mirrored; rate 1 is linear.
struct EaseInOut {
    static Easing* create(IntervalAction* action, float rate);
};
struct EaseSineOut {
    static Easing* create(IntervalAction* action);
};
// These two go beyond the range: the first before it starts, the second before it ends.
struct EaseBackIn {
    static Easing* create(IntervalAction* action);
};
struct EaseBackOut {
    static Easing* create(IntervalAction* action);
};
struct EaseBounceOut {
    static Easing* create(IntervalAction* action);
};

}  // namespace engine
