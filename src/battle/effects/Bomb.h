#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"
#include "battle/run/Waits.h"

class RZSSPlayer;

namespace Quest {

// Comes out of an enemy that is struck with a bomb in the slot. Unless a perfect tap throws it off,
// the attacker holds it until the turn's end, when all of them explode.
class Bomb : public BaseScreenElement, public OfCharacter {
public:
    // One that is held already has no source.
    Bomb(BattleRun& run, engine::Ref<Actor> holder, const Actor* source, int size);

    const Actor& bearer() const override { return *m_holder; }
    void tick() override;
    void beCaught();
    // The director waits for its end.
    void explode();

private:
    enum class State { Waiting, Flying, Held, ThrownUp, Over };
    void play(State state, const char* name, const engine::Point& place);
    bool isStillHeld() const;
    void move();

    engine::Ref<Actor> m_holder;
    engine::Point m_from;
    engine::Point m_to;
    const char* m_kind;
    State m_state = State::Held;
    RZSSPlayer* m_player = nullptr;
    Waits::Hold m_wait;
};

}  // namespace Quest
