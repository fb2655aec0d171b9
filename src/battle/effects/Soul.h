#pragma once

#include "battle/elements/BaseScreenElement.h"

class RZSSPlayer;

namespace Quest {

class Actor;

// What a fallen enemy leaves to a party that can absorb it. It shines where he fell, and flies to
// the party's bar when the attacks are over.
class Soul : public BaseScreenElement {
public:
    Soul(BattleRun& run, const Actor& enemy);

    void tick() override;
    // The director waits until it has arrived.
    void fly();

private:
    void fade();

    engine::Point m_place;
    RZSSPlayer* m_player;
    bool m_isLost = false;
};

}  // namespace Quest
