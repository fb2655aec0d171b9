/*
 * Shows a slider's whole-number value and maximum in a label above it. Nothing reports changes to
 * the label: update rewrites it from the slider each frame, so drags, arrows and setValue need no
 * further call. A range with a single value disables the slider from the start.
 */
#include "ui/widgets/RZSliderView.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/label/RZLabelTTF.h"

RZSliderView* RZSliderView::create(const SliderPopupStatus& status) {
    return engine::make<RZSliderView>(status);
}

bool RZSliderView::init(const SliderPopupStatus& status) {
    m_slider = RZSlider::create(status.hasButtonLimits, status.images);
    m_slider->setMinimumValue(static_cast<float>(status.minimum));
    m_slider->setMaximumValue(static_cast<float>(status.maximum));
    setValue(status.value);
    m_slider->setEnabled(status.maximum != status.minimum);
    m_slider->setSoundEnabled(status.hasSound);
    // labelText reads the digits and the format, so both must be set before the label is created.
    m_digits = status.digits;
    m_format = status.label;
    m_label = RZLabelTTF::createNormalFont(labelText(), FontCodes::FONT_PATTERN_13);
    m_label->setVisible(status.isLabelVisible);

    const engine::Size bar = m_slider->getContentSize();
    const engine::Size text = m_label->getContentSize();
    // Measured once, with the first text; a longer text later doesn't widen the view, and
    // labelOffsetX isn't counted.
    const engine::Size size{std::max(bar.width, text.width), bar.height + text.height};
    setContentSize(size);
    m_slider->setAnchorIgnored(false);
    m_slider->setAnchorPoint({0.5f, 0});
    m_slider->setPosition({size.width / 2, 0});
    m_label->setAnchorPoint({0.5f, 1});
    m_label->setPosition({size.width / 2 + static_cast<float>(status.labelOffsetX), size.height});
    addChild(m_slider);
    addChild(m_label);
    scheduleUpdate();
    return true;
}

std::string RZSliderView::labelText() const {
    if (m_format) {
        return m_format(getSettingQuantity(), static_cast<int>(m_slider->getMaximumValue()));
    }
    const auto padded = [this](int value) {
        std::string text = std::to_string(value);
        // With three digits, 5 becomes "005". The max keeps 1234 as it is: 3 - 4 would otherwise
        // become a huge count of zeros.
        return text.insert(0, std::max(m_digits - static_cast<int>(text.size()), 0), '0');
    };
    return padded(getSettingQuantity()) + "/" +
           padded(static_cast<int>(m_slider->getMaximumValue()));
}

void RZSliderView::update(float) {
    m_label->setString(labelText());
}

void RZSliderView::setEnabled(bool isEnabled) {
    if (m_slider->getMaximumValue() != m_slider->getMinimumValue()) {
        m_slider->setEnabled(isEnabled);
    }
}

// Skips the range check of setEnabled. The slider must be set first, as that gives the thumb the
// colour which is then copied to the bar.
void RZSliderView::setForceIncreaseEnabled(bool isEnabled) {
    m_slider->setEnabled(isEnabled);
    const engine::Color3 color = m_slider->getControl()->getThumb()->getColor();
    m_slider->getControl()->getBackground()->setColor(color);
    m_slider->getControl()->getProgress()->setColor(color);
}
