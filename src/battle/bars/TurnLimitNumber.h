#pragma once

#include "battle/elements/BaseScreenElement.h"

class RZLabelAtlas;

namespace Quest {

// How many turns are left, where the quest allows only so many. Pops with each change and turns red
// in the end; a voyage that has missed its mission shows that instead.
class TurnLimitNumber : public BaseScreenElement {
public:
    explicit TurnLimitNumber(BattleRun& run);

    void tick() override;

private:
    void show(int turns);
    void pop(bool isAlert);

    // Children; the number may be missing.
    engine::Node* m_plate;
    engine::Node* m_failure = nullptr;
    RZLabelAtlas* m_number;
    int m_shown = -1;
    bool m_isUrgent = false;
};

}  // namespace Quest
