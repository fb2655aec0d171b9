#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"

namespace engine {
class IntervalAction;
}
class RZPopupHelperPopupInterface;
class RZTouchStopLayer;

// The popups that a screen has open, one over the other. The screen adds them to itself; only the
// top one hears the back key and can be closed, once.
class RZPopupHelper : public WeakTarget {
public:
    virtual ~RZPopupHelper();

    // A layer below the popups that keeps touches from the screen; the owner adds it.
    RZTouchStopLayer* createTouchStopLayer(int priority, bool isBlack);
    void removeTouchStopLayer();

    void showPopup(RZPopupHelperPopupInterface* popup, engine::IntervalAction* then = nullptr);
    // Closes the top popup and then calls back. Does nothing while it is already closing.
    void closePopup(bool removesTouchStop, std::function<void()> then = {});
    // At once, without animation.
    void removePopup();
    void removeAllPopup();
    bool isShowPopup() const { return !m_popups.empty(); }

    // Called once a popup has closed.
    virtual void closePopupEnd() {}
    virtual void backKeyPressed();

private:
    struct Popup {
        RZPopupHelperPopupInterface* popup;
        engine::Ref<engine::Node> node;
    };
    void finishClosing(const RZPopupHelperPopupInterface* popup, bool removesTouchStop,
                       const std::function<void()>& then);

    std::vector<Popup> m_popups;
    const RZPopupHelperPopupInterface* m_closing = nullptr;
    engine::Ref<engine::Node> m_touchStopLayer;
};
