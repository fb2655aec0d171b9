#pragma once

#include <functional>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

class RZPopupWindow;
class TapAction;

namespace Quest {

// A hint over the darkened battle. The director waits until the player has read it.
class TipPopup : public BaseScreenElement {
public:
    using Make = std::function<RZPopupWindow*(const TapAction& ok)>;
    TipPopup(BattleRun& run, const Make& make, std::function<void()> then = {});

    void tick() override;
    bool message(const Message& message) override;

private:
    void close();

    std::function<void()> m_then;
    Waits::Hold m_wait;
};

// What the quest wants to be known before it begins.
void showQuestDescription(BattleRun& run);
// Shows the next explanation that this player needs of what his crew can do. False when he needs
// none.
bool showNextTip(BattleRun& run);

}  // namespace Quest
