#pragma once

#include <functional>

#include "engine/Layer.h"
#include "net/session/Consent.h"
#include "ui/scroll/LTScrollEventListener.h"

class RZPopupWindow;
class RZTextArea;

// Asks what the player's data may be used for. It can't be left without an answer; its owner then
// takes it away.
class RZConsentModulePopup : public engine::Layer, public LTScrollEventListener {
public:
    using Answer = std::function<void(const ConsentChoices&)>;

    // The choices are those that are ticked at first.
    static RZConsentModulePopup* create(const ConsentChoices& choices, Answer answer);

    bool init(const ConsentChoices& choices, Answer answer);
    using Layer::init;

    // A tap on a link in the explanation opens it.
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;

private:
    void addButtons(RZPopupWindow* popup);
    engine::Node* createRow(const std::string& text, bool ConsentChoices::*choice,
                            const std::string& page);
    void addExplanation(RZPopupWindow* popup);
    void finish(const ConsentChoices& choices);

    ConsentChoices m_choices;
    Answer m_answer;
    engine::Point m_touchStart;
    RZTextArea* m_explanation = nullptr;  // a child of the popup's
};
