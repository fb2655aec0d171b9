/*
 * Joins a draggable bar with two arrows that change the same value. The number itself lives in the
 * engine's slider; this layer handles touches on the arrows only. A touch that begins on an arrow
 * sets m_held and starts countOn, which repeats the step until letGo stops it. Apart from that,
 * playChange polls the value and makes the sound for drags and arrows alike.
 */
#include "ui/widgets/RZSlider.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "sound/SoundManager.h"
#include "ui/util/UtilityForLayout.h"

using engine::Color3;
using engine::Point;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr Color3 kEnabled{255, 255, 255};
constexpr Color3 kDisabled{83, 83, 83};
constexpr float kGap = 10;

constexpr float kTick = 0.1f;
constexpr int kTicksBeforeCounting = 5;
constexpr int kTicksBeforeSpeeding = 20;
constexpr float kHeldStep = 10;

// Changes that fall between two polls make one sound, so a fast drag plays at most about 30 a
// second.
constexpr float kSoundInterval = 1.0f / 30;

Color3 lookOf(bool isEnabled) {
    return isEnabled ? kEnabled : kDisabled;
}

}  // namespace

RZSlider* RZSlider::create(bool hasButtonLimits, const SliderImages& images) {
    return engine::make<RZSlider>(hasButtonLimits, images);
}

bool RZSlider::init(bool hasButtonLimits, const SliderImages& images) {
    if (!Layer::init()) {
        return false;
    }
    m_slider = engine::Slider::create(safeCreateForCCSprite(images.background),
                                      safeCreateForCCSprite(images.progress),
                                      safeCreateForCCSprite(images.thumb));
    addArrow(m_decrease, "gauge_arrow_left.png", -1);
    addArrow(m_increase, "gauge_arrow_right.png", 1);
    m_hasButtonLimits = hasButtonLimits;
    addChild(m_slider);

    const engine::Size left = m_decrease.sprite->getContentSize();
    const engine::Size bar = m_slider->getContentSize();
    const engine::Size right = m_increase.sprite->getContentSize();
    // Arrows 30 wide and a bar of 200 make 30 + 10 + 200 + 10 + 30 = 280.
    const engine::Size size{left.width + kGap + bar.width + kGap + right.width,
                            std::max({left.height, bar.height, right.height})};
    setContentSize(size);
    m_decrease.sprite->setAnchorPoint({0, 0.5f});
    m_decrease.sprite->setPosition({0, size.height / 2});
    m_slider->setPosition({size.width / 2, size.height / 2});
    m_increase.sprite->setAnchorPoint({1, 0.5f});
    m_increase.sprite->setPosition({size.width, size.height / 2});

    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    schedule(&RZSlider::playChange, kSoundInterval);
    return true;
}

void RZSlider::addArrow(Arrow& arrow, const char* file, int direction) {
    arrow.sprite = safeCreateForCCSprite(file);
    arrow.direction = direction;
    addChild(arrow.sprite);
}

// ---- value and look -----------------------------------------------------------------------------

void RZSlider::setValue(float value) {
    m_slider->setValue(value);
    m_lastValue = m_slider->getValue();
}

void RZSlider::setSliderColor(bool looksEnabled) {
    m_slider->getThumb()->setColor(lookOf(looksEnabled));
}

void RZSlider::setEnabled(bool isEnabled) {
    setTouchEnabled(isEnabled);
    m_slider->setEnabled(isEnabled);
    setSliderColor(isEnabled);
    m_decrease.sprite->setColor(lookOf(isEnabled));
    m_increase.sprite->setColor(lookOf(isEnabled));
}

void RZSlider::setArrowEnabled(Arrow& arrow, bool isEnabled) {
    arrow.isEnabled = isEnabled;
    arrow.sprite->setColor(lookOf(isEnabled));
}

// The limit is fixed from the value at the time of the call: at 5 with a room of 3 it is 8. It
// doesn't move with the value, so it has to be set again when the room changes.
void RZSlider::setIncreaseDisabledValue(float room) {
    m_increaseRoom = room;
    m_slider->setMaximumAllowedValue(getValue() + room);
}

// Smaller numbers are asked first, hence the minus one for this layer, which holds the arrows.
void RZSlider::setSliderTouchPriority(int priority) {
    m_slider->setTouchPriority(priority);
    setTouchPriority(priority - 1);
}

// Only changes that a finger makes are heard.
void RZSlider::playChange(float) {
    if (!isTapping()) {
        return;
    }
    if (m_hasSound && getValue() != m_lastValue) {
        SoundManager::playSE("se_ui_limitbreak_slidebar_b.ogg");
    }
    m_lastValue = getValue();
}

// ---- the arrows ---------------------------------------------------------------------------------

bool RZSlider::isUnderFinger(const Arrow& arrow) const {
    return arrow.sprite->getBoundingBox().contains(convertToNodeSpace(m_finger));
}

bool RZSlider::ccTouchBegan(engine::Touch* touch) {
    // One finger at a time: a second one must not replace the arrow that letGo has to restore.
    if (m_held) {
        return false;
    }
    m_finger = touch->getLocation();
    if (!isVisibleInTree() ||
        (m_slider->checkCallback && !m_slider->checkCallback(m_decrease.sprite, m_finger))) {
        return false;
    }
    for (const Arrow* arrow : {&m_decrease, &m_increase}) {
        if (isUnderFinger(*arrow)) {
            m_held = arrow;
            arrow->sprite->setColor(kDisabled);
            if (arrow->isEnabled || !m_hasButtonLimits) {
                m_slider->setValue(getValue() + static_cast<float>(arrow->direction));
            }
            // The tap has already counted by one; countOn adds nothing more until the finger has
            // stayed for over five ticks.
            m_heldTicks = 0;
            schedule(&RZSlider::countOn, kTick);
            return true;
        }
    }
    return false;
}

void RZSlider::ccTouchMoved(engine::Touch* touch) {
    m_finger = touch->getLocation();
}

// Runs every 0.1 s while m_held is set. A finger that leaves the arrow pauses the count without
// letting go, and on its return the wait starts anew.
void RZSlider::countOn(float) {
    ++m_heldTicks;
    if (!isUnderFinger(*m_held)) {
        m_heldTicks = 0;
    }
    if (m_heldTicks <= kTicksBeforeCounting || !m_held->isEnabled) {
        return;
    }
    const bool isLimited = m_held == &m_increase && m_hasButtonLimits && m_increaseRoom > 0;
    float step = isLimited ? m_increaseRoom : kHeldStep;
    // Ticks 6 to 20 step by 10. From tick 21 the step grows with each tick: 10 + 21 - 10 = 21,
    // then 22. With a room of 3 it is 3, then 3 + 21 - 10 = 14.
    if (m_heldTicks > kTicksBeforeSpeeding) {
        step += static_cast<float>(m_heldTicks) - kHeldStep;
    }
    m_slider->setValue(getValue() + step * static_cast<float>(m_held->direction));
}

// Ends, cancellations and forgetTouches all come here, so it must do no harm when no arrow is
// held.
void RZSlider::letGo() {
    if (m_held) {
        unschedule(&RZSlider::countOn);
        m_held->sprite->setColor(lookOf(m_held->isEnabled));
        m_held = nullptr;
    }
}
