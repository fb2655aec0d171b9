#pragma once

#include "battle/characters/Step.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;
struct Battle;
class CharacterScElm;

// Waits for the attackers before this one. Ends also when the target or the party falls.
class HoldStep : public Step {
public:
    // With an overkill the target is expected to fall by the attack that runs. Then even an
    // attacker whose turn it is waits a moment, and takes another target.
    HoldStep(CharacterScElm& character, const WeakPointer<Actor>& target, bool isOverkill);

    void start() override;
    bool tick() override;

    // Whether nobody before the attacker still has to strike.
    static bool isTurnOf(const Battle& battle, const Actor& attacker);

private:
    CharacterScElm& m_character;
    WeakPointer<Actor> m_target;
    bool m_isOverkill;
    int m_ticks = 0;
};

}  // namespace Quest
