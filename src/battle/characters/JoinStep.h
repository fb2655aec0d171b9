#pragma once

#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;

// Strikes along with whoever has completed a cooperation. The hits are his.
class JoinStep : public Step {
public:
    // In a super cooperation each has his attack's backdrop; else each begins with his slot.
    JoinStep(CharacterScElm& character, bool isSuper)
        : m_character(character), m_isSuper(isSuper) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    bool m_isSuper;
};

}  // namespace Quest
