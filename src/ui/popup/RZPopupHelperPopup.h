/*
 * Joins the popup window to the interface of the popup helpers: the window is its own node, leaves
 * its parent when closed and passes the back key to its back button delegate.
 */
#pragma once

#include "ui/popup/RZPopupHelperPopupInterface.h"
#include "ui/widgets/RZPopupWindow.h"

// The standard popup window, for the popup helpers.
class RZPopupHelperPopup : public RZPopupWindow, public RZPopupHelperPopupInterface {
public:
    static RZPopupHelperPopup* create();

    using RZPopupWindow::init;
    bool init() override;

    void showPopup(engine::IntervalAction* then) override;
    void closePopup(engine::IntervalAction* then) override;
    void closePopupEnd() override { removeFromParent(); }
    void backKeyPressed() override { callBackButtonDelegate(); }
    engine::Node* getCCNode() override { return this; }
};
