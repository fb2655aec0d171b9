#pragma once

#include "ui/widgets/RZSliderView.h"

// A row of a popup that asks for a quantity: a picture, what it is, and the slider.
class RZSliderPopupItem : public engine::Node {
public:
    static RZSliderPopupItem* create(engine::Node* icon, const std::string& text,
                                     const RZSliderView::SliderPopupStatus& status);
    bool init(engine::Node* icon, const std::string& text,
              const RZSliderView::SliderPopupStatus& status);
    using Node::init;

    int getSettingQuantity() const { return m_slider->getSettingQuantity(); }
    RZSliderView* getSlider() const { return m_slider; }

private:
    // A child.
    RZSliderView* m_slider = nullptr;
};
