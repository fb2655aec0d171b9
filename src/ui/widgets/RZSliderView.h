#pragma once

#include <functional>
#include <string>

#include "ui/widgets/RZSlider.h"

class RZLabelTTF;

// A slider under its value and maximum: "005/040".
class RZSliderView : public engine::Node {
public:
    struct SliderPopupStatus {
        int value = 0;
        int minimum = 0;
        int maximum = 0;
        int digits = 2;
        int labelOffsetX = 0;
        bool isLabelVisible = true;
        bool hasSound = true;
        bool hasButtonLimits = false;  // a disabled arrow takes no taps at all
        SliderImages images;
        // In place of value and maximum.
        std::function<std::string(int value, int maximum)> label = {};
    };

    static RZSliderView* create(const SliderPopupStatus& status);
    bool init(const SliderPopupStatus& status);
    using Node::init;

    int getSettingQuantity() const { return static_cast<int>(m_slider->getValue()); }
    int getMinimumValue() const { return static_cast<int>(m_slider->getMinimumValue()); }
    void setValue(int value) { m_slider->setValue(static_cast<float>(value)); }
    // A slider that leaves no choice stays disabled.
    void setEnabled(bool isEnabled);
    // The same, whatever the choice, and the bar looks it too.
    void setForceIncreaseEnabled(bool isEnabled);
    void setTouchPriority(int priority) { m_slider->setSliderTouchPriority(priority); }
    void setCheckCallback(const engine::Slider::HitTest& function) {
        m_slider->setCheckCallback(function);
    }

    RZSlider* getSlider() const { return m_slider; }

    void update(float dt) override;

private:
    std::string labelText() const;

    // Children.
    RZSlider* m_slider = nullptr;
    RZLabelTTF* m_label = nullptr;
    int m_digits = 0;
    std::function<std::string(int, int)> m_format;
};
