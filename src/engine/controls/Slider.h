#pragma once

#include <functional>
#include <string>

#include "engine/controls/Control.h"

namespace engine {

class Sprite;

// A thumb on a track that picks a value between a minimum and a maximum.
class Slider : public Control {
public:
    static Slider* create(const std::string& background, const std::string& progress,
                          const std::string& thumb);
    static Slider* create(Sprite* background, Sprite* progress, Sprite* thumb);

    virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb);

    float getValue() const { return m_value; }
    virtual void setValue(float value);
    float getMinimumValue() const { return m_minimum; }
    virtual void setMinimumValue(float value);
    float getMaximumValue() const { return m_maximum; }
    virtual void setMaximumValue(float value);
    // Where a finger can drag it; values that are set are free of these.
    void setMinimumAllowedValue(float value) { m_minimumAllowed = value; }
    void setMaximumAllowedValue(float value) { m_maximumAllowed = value; }

    Sprite* getThumb() const { return m_thumb; }
    Sprite* getProgress() const { return m_progress; }
    Sprite* getBackground() const { return m_background; }
    bool isDragging() const { return m_isDragging; }
    // Dims the thumb too, which Control::setEnabled() doesn't.
    void setEnabled(bool isEnabled) override;

    // Asked before a drag is accepted.
    using HitTest = std::function<bool(Node* control, const Point& location)>;
    HitTest checkCallback;

    bool isTouchInside(const Touch* touch) const override;
    bool ccTouchBegan(Touch* touch) override;
    void ccTouchMoved(Touch* touch) override;
    void ccTouchEnded(Touch* touch) override;
    void ccTouchCancelled(Touch* touch) override;

protected:
    void forgetTouches() override { finish(); }

private:
    void drag(Touch* touch);
    void finish();
    void layout();

    // The children own them.
    Sprite* m_background = nullptr;
    Sprite* m_progress = nullptr;
    Sprite* m_thumb = nullptr;
    float m_progressWidth = 0;
    float m_value = 0;
    float m_minimum = 0;
    float m_maximum = 1;
    float m_minimumAllowed = 0;
    float m_maximumAllowed = 1;
    bool m_isDragging = false;
};

}  // namespace engine
