#pragma once

#include <limits>

#include "net/http/CommunicationOverlay.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZHttpAgent;
class RZPopupWindow;

// Lies over a screen that talks to the game server. It keeps touches and the back key away, dims
// the screen, shows after a moment that the game is busy, and asks the player about requests that
// failed.
class RZCommunicationLayer : public RZTouchStopLayer, public CommunicationOverlay {
public:
    // The tag and z order of nearly every overlay.
    static constexpr int TOPMOST = std::numeric_limits<int>::max();

    // Requests sent from now on ask this overlay. Null when there is no node.
    static RZCommunicationLayer* overwrapLayer(engine::Node* node, int tag = TOPMOST,
                                               int zOrder = TOPMOST);
    static RZCommunicationLayer* getInstance(const engine::Node* node, int tag = TOPMOST);
    static void unoverwrapLayer(const engine::Node* node, int tag = TOPMOST);
    void takeOff();

    // Requests that are still under way end without a word.
    ~RZCommunicationLayer() override;

    bool init() override;

    static RZHttpAgent& agent();
    void setDimmed(bool isDimmed);
    // Doesn't say that the game is busy; what went wrong it still tells.
    void setQuiet(bool isQuiet) { m_isQuiet = isQuiet; }
    bool isShowingMessagePopup() const { return m_message; }

    void showCommunicatingPopup(float delay) override;
    void closeCommunicatingPopup(bool animated) override;
    void showPopup(const RequestPopup& popup,
                   std::function<void(POPUP_BUTTON_TYPE)> callback) override;
    void openSupportPage() override;
    void goInitializeScene() override;

    void keyBackClicked() override;

protected:
    // What every kind of overlay does to lie over a node.
    static void attach(RZCommunicationLayer* layer, engine::Node* node, int tag, int zOrder);

    // Shows or hides what says that the game is busy; some screens have a picture of their own.
    virtual engine::Node* createCommunicatingPopup();
    void setCommunicatingPopupVisible(bool isVisible);

private:
    void exposeCommunicatingPopup(float dt);
    void buttonPushed(POPUP_BUTTON_TYPE button);

    bool m_isCommunicating = false;
    bool m_isQuiet = false;
    int m_buttons = 0;  // of the message
    std::function<void(POPUP_BUTTON_TYPE)> m_callback;
    // Children.
    engine::Node* m_dimming = nullptr;
    engine::Node* m_communicating = nullptr;
    RZPopupWindow* m_message = nullptr;
};
