#pragma once

#include <vector>

#include "engine/Layer.h"

namespace engine {

enum class ControlEvent { TouchDown, TouchUpInside, ValueChanged };

// A layer that is operated with the finger and tells about it.
class Control : public Layer {
public:
    // Called with the control. A target that is gone is not called.
    using Callback = FastDelegate1<Control*>;

    Control();
    bool init() override;

    bool isEnabled() const { return m_isEnabled; }
    virtual void setEnabled(bool isEnabled) { m_isEnabled = isEnabled; }
    bool isSelected() const { return m_isSelected; }
    virtual void setSelected(bool isSelected) { m_isSelected = isSelected; }
    bool isHighlighted() const { return m_isHighlighted; }
    virtual void setHighlighted(bool isHighlighted) { m_isHighlighted = isHighlighted; }

    void addCallback(ControlEvent event, const Callback& callback);
    void removeCallback(ControlEvent event, const Callback& callback);

    virtual void setDefaultTouchPriority(int priority) { setTouchPriority(priority); }
    virtual bool isTouchInside(const Touch* touch) const;

protected:
    // Enabled, visible with all ancestors, and under the finger.
    bool acceptsTouch(const Touch* touch) const;
    void send(ControlEvent event);

private:
    struct Entry {
        ControlEvent event;
        Callback callback;
    };

    bool m_isEnabled = true;
    bool m_isSelected = false;
    bool m_isHighlighted = false;
    std::vector<Entry> m_callbacks;
};

}  // namespace engine
