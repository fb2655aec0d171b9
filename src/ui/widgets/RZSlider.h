#pragma once

#include <string>

#include "engine/Layer.h"
#include "engine/controls/Slider.h"

struct SliderImages {
    std::string background = "gauge_bar_line.png";
    std::string progress = "gauge_bar_line.png";
    std::string thumb = "gauge_bar_tab.png";
};

// Picks a whole number: a thumb on a bar between two arrows. An arrow counts by one, and faster and
// faster while it is held.
class RZSlider : public engine::Layer {
public:
    // A disabled arrow still takes single taps, unless it is limited.
    static RZSlider* create(bool hasButtonLimits = false, const SliderImages& images = {});
    bool init(bool hasButtonLimits, const SliderImages& images);
    using Layer::init;

    float getValue() const { return m_slider->getValue(); }
    // Silently.
    void setValue(float value);
    float getMinimumValue() const { return m_slider->getMinimumValue(); }
    void setMinimumValue(float value) { m_slider->setMinimumValue(value); }
    float getMaximumValue() const { return m_slider->getMaximumValue(); }
    void setMaximumValue(float value) { m_slider->setMaximumValue(value); }

    bool isEnabled() const { return m_slider->isEnabled(); }
    void setEnabled(bool isEnabled);
    void setSliderColor(bool looksEnabled);

    bool isIncreaseEnabled() const { return m_increase.isEnabled; }
    bool isDecreaseEnabled() const { return m_decrease.isEnabled; }
    void setIncreaseEnabled(bool isEnabled) { setArrowEnabled(m_increase, isEnabled); }
    void setDecreaseEnabled(bool isEnabled) { setArrowEnabled(m_decrease, isEnabled); }
    // The thumb can be dragged no further than this beyond its present value, and a limited arrow
    // that is held counts by it.
    void setIncreaseDisabledValue(float room);

    // The arrows are asked before the bar.
    void setSliderTouchPriority(int priority);
    int getSliderTouchPriority() const { return m_slider->getTouchPriority(); }
    // A finger is on an arrow or on the thumb.
    bool isTapping() const { return m_held || m_slider->isDragging(); }
    void setSoundEnabled(bool isEnabled) { m_hasSound = isEnabled; }
    // May refuse a touch, as for what has scrolled out of its list.
    void setCheckCallback(const engine::Slider::HitTest& function) {
        m_slider->checkCallback = function;
    }

    engine::Slider* getControl() const { return m_slider; }

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch*) override { letGo(); }
    void ccTouchCancelled(engine::Touch*) override { letGo(); }

protected:
    void forgetTouches() override { letGo(); }

private:
    struct Arrow {
        engine::Sprite* sprite = nullptr;  // a child
        int direction = 0;
        bool isEnabled = true;
    };

    void addArrow(Arrow& arrow, const char* file, int direction);
    static void setArrowEnabled(Arrow& arrow, bool isEnabled);
    bool isUnderFinger(const Arrow& arrow) const;
    void countOn(float dt);
    void letGo();
    void playChange(float dt);

    // A child.
    engine::Slider* m_slider = nullptr;
    Arrow m_decrease;
    Arrow m_increase;
    bool m_hasButtonLimits = false;
    float m_increaseRoom = 0;

    // The arrow that a finger holds, where the finger is now, and for how long.
    const Arrow* m_held = nullptr;
    engine::Point m_finger;
    int m_heldTicks = 0;

    bool m_hasSound = true;
    float m_lastValue = 0;
};
