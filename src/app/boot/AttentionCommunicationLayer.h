#pragma once

#include "ui/popup/RZCommunicationLayer.h"

struct Popup;

// The overlay of the boot, over which its popups and layers lie. In attention mode the picture of a
// character and a ship under sail stand for the network's work; a touch sends the character away.
class AttentionCommunicationLayer : public RZCommunicationLayer {
public:
    // Without attention mode it looks like every other overlay.
    static AttentionCommunicationLayer* overwrapLayer(engine::Node* node, bool isAttentionMode,
                                                      const std::string& characterName = {});
    static AttentionCommunicationLayer* getInstance(const engine::Node* node, int tag = TOPMOST);

    using RZCommunicationLayer::init;
    bool init(bool isAttentionMode, const std::string& characterName);

    // The player doesn't want to look at the picture any longer.
    bool isTouched() const { return m_isTouched; }

    void showLoadingAnim();
    void hideLoadingAnim();

    // A popup in place of the loading animation; one at a time. The back key does what "back" says.
    void showNotice(RZPopupWindow* popup, std::function<void()> back = {});
    // Its buttons close it.
    void showNotice(const Popup& notice);
    // The loading animation comes back.
    void closeNotice();

    // Shown from the beginning, whatever the requests want.
    void showCommunicatingPopup(float) override {}
    void closeCommunicatingPopup(bool) override {}
    void goInitializeScene() override;

    bool ccTouchBegan(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    void addAttention(const std::string& characterName);
    void sendCharacterAway();

    bool m_isAttentionMode = false;
    bool m_isSlidingIn = false;
    bool m_isTouched = false;
    std::function<void()> m_back;
    // Children.
    engine::Node* m_character = nullptr;
    engine::Node* m_ship = nullptr;
    RZPopupWindow* m_notice = nullptr;
};
