/*
 * Turns a finger's place on a track into a value and shows that value by the thumb's place and the
 * length of the progress picture. Touches pass through drag() to setValue(), which limits the
 * value, lays out the sprites and sends ValueChanged, just as for a value set by code.
 */
#include "engine/controls/Slider.h"

#include <algorithm>

#include "engine/Sprite.h"

namespace engine {
namespace {

constexpr Color3 kDimmed{128, 128, 128};

}  // namespace

Slider* Slider::create(const std::string& background, const std::string& progress,
                       const std::string& thumb) {
    return create(Sprite::create(background), Sprite::create(progress), Sprite::create(thumb));
}

Slider* Slider::create(Sprite* background, Sprite* progress, Sprite* thumb) {
    return makeBy<Slider>(&Slider::initWithSprites, background, progress, thumb);
}

bool Slider::initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb) {
    if (!background || !progress || !thumb || !Control::init()) {
        return false;
    }
    m_background = background;
    m_progress = progress;
    m_thumb = thumb;
    // Kept because layout() cuts the texture rectangle, which then no longer tells the full width.
    m_progressWidth = progress->getTextureRect().width;
    const Size& track = background->getContentSize();
    const float height = std::max(track.height, thumb->getContentSize().height);
    setContentSize({track.width, height});
    background->setPosition({track.width / 2, height / 2});
    progress->setAnchorPoint({0, 0.5f});
    // Centred at full length but anchored at the left, so it shrinks from the right: 180 on a
    // track of 200 starts at 10.
    progress->setPosition({(track.width - progress->getContentSize().width) / 2, height / 2});
    addChild(background);
    addChild(progress);
    addChild(thumb);
    setValue(m_value);
    return true;
}

void Slider::setValue(float value) {
    // std::clamp needs ordered bounds. If the minimum goes to 5 while the maximum is still 1, both
    // bounds are 5 until the maximum is set.
    m_value = std::clamp(value, m_minimum, std::max(m_minimum, m_maximum));
    layout();
    send(ControlEvent::ValueChanged);
}

void Slider::setMinimumValue(float value) {
    // Resets the limit for dragging too, so set that one afterwards.
    m_minimum = m_minimumAllowed = value;
    setValue(m_value);
}

void Slider::setMaximumValue(float value) {
    m_maximum = m_maximumAllowed = value;
    setValue(m_value);
}

void Slider::layout() {
    const float range = m_maximum - m_minimum;
    // An empty range puts the thumb at the left. Otherwise 4 between 0 and 10 gives 0.4: 80 on a
    // track of 200.
    const float share = range > 0 ? (m_value - m_minimum) / range : 0;
    m_thumb->setPosition({getContentSize().width * share, getContentSize().height / 2});
    const Rect rect = m_progress->getTextureRect();
    m_progress->setTextureRect({rect.x, rect.y, m_progressWidth * share, rect.height});
}

void Slider::setEnabled(bool isEnabled) {
    Control::setEnabled(isEnabled);
    m_thumb->setColor(isEnabled ? kWhite : kDimmed);
}

bool Slider::isTouchInside(const Touch* touch) const {
    // At both ends the thumb stands out over the track.
    return Control::isTouchInside(touch) ||
           m_thumb->getBoundingBox().contains(convertTouchToNodeSpace(touch));
}

bool Slider::ccTouchBegan(Touch* touch) {
    if (!acceptsTouch(touch) || (checkCallback && !checkCallback(this, touch->getLocation()))) {
        return false;
    }
    m_isDragging = true;
    setSelected(true);
    // The thumb jumps to the finger at once, before any move.
    drag(touch);
    return true;
}

void Slider::ccTouchMoved(Touch* touch) {
    drag(touch);
}

void Slider::ccTouchEnded(Touch* touch) {
    finish();
}

void Slider::ccTouchCancelled(Touch* touch) {
    finish();
}

void Slider::drag(Touch* touch) {
    // The track's picture may be missing.
    const float x = convertTouchToNodeSpace(touch).x / std::max(getContentSize().width, 1.0f);
    const float value = m_minimum + (m_maximum - m_minimum) * std::clamp(x, 0.0f, 1.0f);
    // With a range of 0 to 10 and 6 allowed, a finger at 80 percent gives 8, then 6.
    setValue(std::min(std::max(value, m_minimumAllowed), m_maximumAllowed));
}

void Slider::finish() {
    m_isDragging = false;
    setSelected(false);
}

}  // namespace engine
