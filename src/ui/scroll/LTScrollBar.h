#pragma once

#include <optional>

#include "engine/Layer.h"
#include "ui/scroll/LTScrollEventListener.h"

// Moves itself along a scroll view as that scrolls. It draws nothing: its child is the knob.
class LTScrollBar : public engine::Layer, public LTScrollEventListener {
public:
    static LTScrollBar* create(LTScrollView* view);

    bool init(LTScrollView* view);
    using Layer::init;

    // What the knob leaves free at the ends, and how far it travels unless that is the view's side.
    void setTopMargin(float margin) { m_topMargin = margin; }
    void setBottomMargin(float margin) { m_bottomMargin = margin; }
    void setScrollValue(float length) { m_scrollValue = length; }
    void setMinPosition(float position) { m_minPosition = position; }

    void scrollViewDidScroll(const LTScrollView* view) override;

protected:
    // Of the travel, what the knob uses; for tracks that are scaled.
    float m_lengthRatio = 1;

private:
    float m_topMargin = 0;
    float m_bottomMargin = 0;
    float m_minPosition = 0;
    std::optional<float> m_scrollValue;
};
