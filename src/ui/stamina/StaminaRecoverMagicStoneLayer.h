#pragma once

#include <functional>

#include "data/user/UserDataObject.h"
#include "framework/core/AsyncResult.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZHttpAgent;
class RZPopupWindow;
class RZSceneBase;
struct Popup;

// Asks whether a jewel shall be spent for all stamina, and spends it. Without a jewel it leads to
// the shop. It lies over the screen until the player is through, and then goes by itself.
class StaminaRecoverMagicStoneLayer : public RZTouchStopLayer {
public:
    struct Outcomes {
        std::function<void()> recovered;
        std::function<void()> cancelled;
    };
    static constexpr int DEFAULT_PRIORITY = TouchPriority::POPUP;

    static StaminaRecoverMagicStoneLayer* create(RZSceneBase& screen, Outcomes outcomes,
                                                 int priority = DEFAULT_PRIORITY);

    bool init(RZSceneBase& screen, Outcomes outcomes, int priority);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void show(const Popup& popup);
    Popup createConfirmation(const UserDataObject& user);
    void pay();
    void paid(ASYNC_RESULT result);
    void askAgain();
    void cancel() { end(m_outcomes.cancelled); }
    void end(const std::function<void()>& outcome);

    RZSceneBase* m_screen = nullptr;
    Outcomes m_outcomes;
    std::function<void()> m_back;
    int m_jewels = 0;                  // as the question has it
    RZPopupWindow* m_popup = nullptr;  // a child
};
