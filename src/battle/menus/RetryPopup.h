#pragma once

#include <cstdint>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "net/http/RZHttpAgent.h"
#include "ui/scene/ScreenEntries.h"

class RZPopupWindow;

namespace Quest {

// After a defeat: offers to go on for a jewel, or to give up. The payment's id is saved with the
// battle before it is made, so that one that was interrupted is finished and not made again.
class RetryPopup : public BaseScreenElement {
public:
    // Saved with the battle.
    enum class Status {
        None = 0,
        Opening,
        Asking,
        Continuing,
        ConfirmFailed,
        ShortOfJewels,
        InShop,
        ReadingNews,
        Declined,
        Continued,
        GivingUp,
    };

    explicit RetryPopup(BattleRun& run);

    void tick() override;
    bool message(const Message& message) override;

    Status status() const;

private:
    void show(Status status);
    void setStatus(Status status);
    void replaceWindow(RZPopupWindow* window, bool slides);

    void yes();
    void no();
    // Another screen, from which the player comes back to the question.
    void visit(const ScreenEntry<const FastDelegate0&>& entry, const FastDelegate0& back);
    void askAgain() { show(Status::Asking); }

    // Once it is known that the partner hasn't left.
    void pay();
    void confirm();
    void confirmed(int result, int64_t transactionId);
    void execute();
    void executed(int result);
    bool savePayment(bool isPaid) const;

    RZPopupWindow* m_window = nullptr;
    // Seen over whatever asks whether to go on. A child.
    engine::Node* m_title;
    bool m_mayAnswer = false;
    bool m_isPaying = false;
    Waits::Hold m_wait;
};

}  // namespace Quest
