#pragma once

#include <functional>

#include "ui/popup/RZPopupHelperPopupInterface.h"
#include "ui/widgets/RZTouchStopLayer.h"

// Any popup over a dimmed screen, for ScreenPopups and the popup helpers. The back key does what
// the popup's own closing button does.
class PopupOverlay : public RZTouchStopLayer, public RZPopupHelperPopupInterface {
public:
    static PopupOverlay* create(engine::Node* popup, int priority, std::function<void()> backKey);
    bool init(engine::Node* popup, int priority, std::function<void()> backKey);
    using RZTouchStopLayer::init;

    void showPopup(engine::IntervalAction* then) override;
    void closePopup(engine::IntervalAction* then) override;
    void closePopupEnd() override { removeFromParent(); }
    void backKeyPressed() override { m_backKey(); }
    engine::Node* getCCNode() override { return this; }

    void keyBackClicked() override;

private:
    engine::Node* m_popup = nullptr;  // a child
    std::function<void()> m_backKey;
    bool m_isClosing = false;
};
