#pragma once

#include <string>

#include "battle/data/Codes.h"
#include "engine/Node.h"

class RZSSPlayer;

namespace Quest {

class Actor;
struct BattleField;

// The slot of a member on its chip: it spins up, then shows how it suits him.
class ChipSlot {
public:
    explicit ChipSlot(engine::Node& chip);

    // It is grey while its member can't be tapped.
    void update(const BattleField& field, const Actor& actor, bool mayBeTapped);
    // While the player can move it to another, or does so.
    void offer(bool isMovable, bool isMoving);
    // Shows the slot anew, even if it is the same kind; bright, for it may come to somebody who has
    // struck already.
    void restart();
    bool isSpinning() const { return m_state == State::Spinning; }
    static engine::Node* createOrb(Slot slot);

private:
    enum class State { Empty, Spinning, Shown };
    // How it suits the member.
    struct Fit {
        int result = 0;
        // Whether it makes his hits stronger, or weaker, than such a slot does by itself.
        int strength = 0;
        // States let bad slots do no harm, and raise what meat heals.
        bool isSafe = false;
        bool isRicher = false;
        // A state has made it a bad one for him.
        bool isDisfavoured = false;
        bool operator==(const Fit&) const = default;
    };
    Fit fitOf(const BattleField& field, const Actor& actor) const;
    int strengthOf(const BattleField& field, const Actor& actor) const;
    void swell();
    void rock();
    void play(RZSSPlayer*& player, const std::string& file, int depth,
              const std::string& icon = {});
    void showResult(const Actor& actor);

    engine::Node& m_chip;
    State m_state = State::Empty;
    Slot m_slot = Slot::Blank;
    int m_brightTicks = 0;
    Fit m_fit;
    bool m_isMovable = false;
    float m_scale = 1;
    bool m_hasSwollen = false;
    // How far it has rocked from its place, and the next step.
    float m_rock = 0;
    float m_rockStep = 0.5f;
    // Null while there is nothing to show.
    RZSSPlayer* m_player = nullptr;
    RZSSPlayer* m_aura = nullptr;
};

}  // namespace Quest
