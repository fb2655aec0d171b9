#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/elements/Effect.h"

namespace Quest {

class CharacterScElm;

// A paralysed character fails to attack: it shakes in its place as long as the attack would have
// taken.
class ParalysedStep : public Step {
public:
    ParalysedStep(CharacterScElm& character, const orders::Attack& attack)
        : m_character(character), m_attack(attack) {}
    ~ParalysedStep() override;

    void start() override;
    bool tick() override;

private:
    bool writhe();
    void countAttack();

    CharacterScElm& m_character;
    orders::Attack m_attack;
    int m_ticksLeft = 0;
    // The last enemy has fallen before his turn came.
    bool m_isInVain = false;
};

}  // namespace Quest
