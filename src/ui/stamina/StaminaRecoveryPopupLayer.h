#pragma once

#include <vector>

#include "framework/core/AsyncResult.h"
#include "ui/stamina/StaminaRecoveryPlan.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZLabelTTF;
class RZPopupWindow;
class RZSlideText;
class ValueChangeRow;

// Lets the player choose how much meat he eats for new stamina. It lies over the screen until he is
// through, and then goes by itself.
class StaminaRecoveryPopupLayer : public RZTouchStopLayer {
public:
    struct Outcomes {
        std::function<void()> recovered;
        std::function<void()> cancelled;
        // Called when he would rather spend a jewel; without it the popup doesn't offer that.
        std::function<void()> useJewel = {};
    };
    static constexpr int DEFAULT_PRIORITY = TouchPriority::POPUP;

    static StaminaRecoveryPopupLayer* create(StaminaRecoveryPlan plan, Outcomes outcomes,
                                             int priority = DEFAULT_PRIORITY);

    bool init(StaminaRecoveryPlan plan, Outcomes outcomes, int priority);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void keyBackClicked() override;

private:
    RZPopupWindow* createChoice();
    engine::Node* createItems();
    void addTime(RZPopupWindow* popup);
    void addAllowance(RZPopupWindow* popup);
    std::string titleText() const;
    int chosenStamina() const;
    void lockAtLimit();

    void eat();
    void eaten(ASYNC_RESULT result);
    void useJewel() { tapped(m_outcomes.useJewel); }
    void cancel() { tapped(m_outcomes.cancelled); }
    void tapped(const std::function<void()>& outcome);
    void end(const std::function<void()>& outcome);

    StaminaRecoveryPlan m_plan;
    Outcomes m_outcomes;
    bool m_isEaten = false;
    // Children.
    RZPopupWindow* m_popup = nullptr;
    ValueChangeRow* m_values = nullptr;
    RZLabelTTF* m_limitNotice = nullptr;
    RZSlideText* m_title = nullptr;
    std::vector<StaminaRecoveryPopupItem*> m_items;
};
