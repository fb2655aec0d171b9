#pragma once

#include "engine/Geometry.h"
#include "engine/actions/Action.h"

// Grows or shrinks a node's content size: gauges and frames.
class RZContentSizeTo : public engine::IntervalAction {
public:
    static RZContentSizeTo* create(float duration, const engine::Size& size);

    bool init(float duration, const engine::Size& size);
    void startWithTarget(engine::Node* target) override;
    void update(float t) override;
    RZContentSizeTo* copy() const override;

private:
    engine::Size m_start;
    engine::Size m_end;
};
