#pragma once

#include <functional>

#include "engine/Layer.h"
#include "text/RZLanguage.h"

class RZPopupWindow;

// Leads the player to another display language: whether to change it, which one to take, and
// whether that is meant. The game server counts the changes of a day. Performing the switch is up
// to the owner.
class RZLanguagePopup : public engine::Layer {
public:
    using Language = RZLanguage::LANGUAGE_TYPE;
    // LANGUAGE_NONE when the player stays with the current one, or the server refuses.
    using Answer = std::function<void(Language)>;

    static RZLanguagePopup* create();

    // Before any language was chosen, nobody is asked whether to change it, and no server counts.
    void selectLanguage(Answer answer, bool isFirstStart);
    // Takes the device's language, without asking.
    void setLanguageByDeviceInfo(const Answer& answer) const;
    // What the button of a language does.
    void choose(Language language);

    void keyBackClicked() override;

private:
    enum class Step { None, Start, Select, Confirm, Error };
    enum class Entrance { InPlace, FromLeft, FromRight };

    void open(Step step, Entrance entrance);
    void close();
    // Taps on a popup that still moves are none.
    std::function<void()> whenStill(std::function<void()> action);

    void fillStart(RZPopupWindow* popup);
    void fillSelect(RZPopupWindow* popup);
    void fillConfirm(RZPopupWindow* popup);
    void fillError(RZPopupWindow* popup);

    void back();
    void confirm();
    void sendChoice();
    void finish(Language language);

    Answer m_answer;
    bool m_isFirstStart = true;
    Language m_selected = RZLanguage::LANGUAGE_NONE;
    Step m_step = Step::None;
    RZPopupWindow* m_popup = nullptr;  // a child
};
