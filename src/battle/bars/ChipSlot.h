#pragma once

#include <string>

#include "battle/data/Codes.h"
#include "engine/Node.h"

class RZSSPlayer;

namespace Quest {

class Actor;

// The slot of a member on its chip: it spins up, then shows how it suits him.
class ChipSlot {
public:
    explicit ChipSlot(engine::Node& chip);

    // Under some states bad slots do no harm. It is grey while its member can't be tapped.
    void update(const Actor& actor, bool isSafe, bool mayBeTapped);
    // While the player can move it to another.
    void swell(bool isMovable);
    // Shows the slot anew, even if it is the same kind.
    void restart() { m_state = State::Empty; }
    bool isSpinning() const { return m_state == State::Spinning; }
    static engine::Node* createOrb(Slot slot);

private:
    enum class State { Empty, Spinning, Shown };
    void play(RZSSPlayer*& player, const std::string& file, int depth,
              const std::string& icon = {});
    void showResult(const Actor& actor);

    engine::Node& m_chip;
    State m_state = State::Empty;
    Slot m_slot = Slot::Blank;
    bool m_isSafe = false;
    float m_scale = 1;
    bool m_hasSwollen = false;
    // Null while there is nothing to show.
    RZSSPlayer* m_player = nullptr;
    RZSSPlayer* m_aura = nullptr;
};

}  // namespace Quest
