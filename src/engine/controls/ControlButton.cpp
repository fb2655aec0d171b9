/*
 * A button with a background for each state that grows while it is highlighted. A touch is taken
 * in ccTouchBegan() if the control accepts it, and from then on the touch methods drive
 * setHighlighted(), which changes the background and the zoom, while send() tells the callbacks.
 * The backgrounds are child nodes, all kept at the size of the button, with one visible at a time.
 */
#include "engine/controls/ControlButton.h"

#include "engine/Actions.h"
#include "engine/NineSlice.h"

namespace engine {
namespace {

// Marks the zoom, so that it can be stopped without touching other actions on the button.
constexpr int kZoomTag = 0x5A4F;
constexpr float kZoom = 1.1f;
constexpr float kZoomTime = 0.05f;

}  // namespace

ControlButton* ControlButton::create(NineSlice* background) {
    return makeBy<ControlButton>(&ControlButton::initWithBackground, background);
}

bool ControlButton::initWithBackground(NineSlice* background) {
    if (!background || !Control::init()) {
        return false;
    }
    // Before setBackground(), whose layout() stretches the background to the size of the button.
    setPreferredSize(background->getContentSize());
    setBackground(State::Normal, background);
    return true;
}

NineSlice* ControlButton::getBackground(State state) const {
    return m_backgrounds[static_cast<int>(state)];
}

// Null empties the slot, and that state then falls back to the normal background.
void ControlButton::setBackground(State state, NineSlice* background) {
    NineSlice*& slot = m_backgrounds[static_cast<int>(state)];
    if (slot) {
        removeChild(slot);
    }
    slot = background;
    if (background) {
        background->setAnchorPoint({0.5f, 0.5f});
        addChild(background, -1);
    }
    layout();
    showBackground();
}

void ControlButton::setPreferredSize(const Size& size) {
    setContentSize(size);
}

void ControlButton::setContentSize(const Size& size) {
    Control::setContentSize(size);
    layout();
}

void ControlButton::layout() {
    const Size& size = getContentSize();
    for (NineSlice* background : m_backgrounds) {
        if (background) {
            background->setContentSize(size);
            background->setPosition({size.width / 2, size.height / 2});
        }
    }
}

void ControlButton::showBackground() {
    const State state = !isEnabled()      ? State::Disabled
                        : isHighlighted() ? State::Highlighted
                                          : State::Normal;
    NineSlice* shown = getBackground(state) ? getBackground(state) : getBackground(State::Normal);
    for (NineSlice* background : m_backgrounds) {
        if (background) {
            background->setVisible(background == shown);
        }
    }
}

void ControlButton::setEnabled(bool isEnabled) {
    Control::setEnabled(isEnabled);
    showBackground();
}

void ControlButton::setHighlighted(bool isHighlighted) {
    // A moving finger calls this again and again; without the check each move would restart the
    // zoom.
    if (this->isHighlighted() == isHighlighted) {
        return;
    }
    Control::setHighlighted(isHighlighted);
    showBackground();
    if (!m_zoomsOnTouchDown) {
        return;
    }
    // Otherwise the old zoom and the new one would both set the scale.
    stopActionByTag(kZoomTag);
    const float scale = isHighlighted ? kZoom : 1;
    if (isRunning()) {
        Action* zoom = ScaleTo::create(kZoomTime, scale);
        zoom->setTag(kZoomTag);
        runAction(zoom);
    } else {
        setScale(scale);
    }
}

bool ControlButton::ccTouchBegan(Touch* touch) {
    if (!acceptsTouch(touch)) {
        return false;
    }
    setHighlighted(true);
    send(ControlEvent::TouchDown);
    return true;
}

void ControlButton::ccTouchMoved(Touch* touch) {
    setHighlighted(isEnabled() && isTouchInside(touch));
}

void ControlButton::ccTouchEnded(Touch* touch) {
    // Before the callbacks, so that they find the button no longer highlighted.
    setHighlighted(false);
    // Asked again, since the button may have been disabled during the touch.
    if (isEnabled() && isTouchInside(touch)) {
        send(ControlEvent::TouchUpInside);
    }
}

void ControlButton::ccTouchCancelled(Touch* touch) {
    setHighlighted(false);
}

}  // namespace engine
