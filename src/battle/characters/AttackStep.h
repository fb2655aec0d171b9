#pragma once

#include <cstdint>

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// Strikes: plays the attack once and deals a blow at each of its hit marks.
class AttackStep : public Step {
public:
    AttackStep(CharacterScElm& character, const orders::Attack& attack);
    // Whoever waits behind this attacker goes on, however the attack ends.
    ~AttackStep() override;

    void start() override;
    bool tick() override;

private:
    void offerFinalTap();
    void strike();
    // A hit is shown a frame later.
    void commit();
    // The motion is over: who has fallen, and how long the attacker stays.
    void finish();

    CharacterScElm& m_character;
    orders::Attack m_attack;
    engine::Ref<Actor> m_target;
    int m_hits = 0;
    int64_t m_damage = 0;
    int64_t m_shownDamage = 0;
    bool m_isCommitDue = false;
    // Once the motion is over.
    int m_ticksLeft = -1;
};

}  // namespace Quest
