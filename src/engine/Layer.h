#pragma once

#include "engine/Node.h"
#include "engine/TouchDispatcher.h"

namespace engine {

enum class TouchMode { AllTouches, OneByOne };

// A node that can take touches and the back key. init() gives it the window's size; its position is
// the lower left corner, while it scales and turns about its middle.
class Layer : public Node, public TouchHandler {
public:
    static Layer* create();

    Layer();
    bool init() override;

    // Touches arrive while the layer is enabled and on the stage.
    bool isTouchEnabled() const { return m_isTouchEnabled; }
    virtual void setTouchEnabled(bool isEnabled);
    TouchMode getTouchMode() const { return m_touchMode; }
    virtual void setTouchMode(TouchMode mode);
    int getTouchPriority() const { return m_touchPriority; }
    virtual void setTouchPriority(int priority);
    // One-by-one layers swallow what they claim unless an override registers otherwise.
    virtual void registerWithTouchDispatcher();

    bool isKeyEnabled() const { return m_isKeyEnabled; }
    virtual void setKeyEnabled(bool isEnabled) { m_isKeyEnabled = isEnabled; }
    virtual void keyBackClicked() {}

    void onEnter() override;
    void onExit() override;

protected:
    // The touches that the layer has claimed are lost to it: it was registered afresh, or has left
    // the stage.
    virtual void forgetTouches() {}

private:
    void registerAgain();

    bool m_isTouchEnabled = false;
    bool m_isKeyEnabled = false;
    TouchMode m_touchMode = TouchMode::AllTouches;
    int m_touchPriority = 0;
};

}  // namespace engine
