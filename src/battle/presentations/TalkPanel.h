#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

namespace Quest {

struct EnemyAct;

// An enemy's talk: a picture, or somebody's face and words, in one of several numbered places. The
// battle waits for a while or for a tap; what is shown stays until a later talk takes its place or
// clears it.
class TalkPanel : public BaseScreenElement {
public:
    // The node in the screen's layer that holds all places; their numbers are its children's tags.
    static constexpr int PLACES_TAG = 100000;

    TalkPanel(BattleRun& run, const EnemyAct& talk);

    void tick() override;
    bool message(const Message& message) override;

private:
    int m_ticksLeft;
    bool m_waitsForTap;
    Waits::Hold m_wait;
};

}  // namespace Quest
