#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

class RZSSPlayer;

namespace Quest {

// Says whose turn begins. A tap cuts it short.
class TurnChange : public BaseScreenElement {
public:
    TurnChange(BattleRun& run, bool isOwn);
    ~TurnChange() override;

    void tick() override;
    bool message(const Message& message) override;

private:
    // The text stands where the animation has left room for it.
    void followAnimation();

    // Null when the animation is missing; the text stands there for a moment then.
    RZSSPlayer* m_player;
    engine::Node* m_text;
    int m_ticks = 0;
};

}  // namespace Quest
