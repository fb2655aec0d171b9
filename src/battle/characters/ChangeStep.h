#pragma once

#include "battle/characters/Step.h"
#include "battle/run/Waits.h"

namespace Quest {

class CharacterScElm;

// A character takes another form, or is itself again, out of a flash of light.
class ChangeStep : public Step {
public:
    // Another character had its place until now.
    ChangeStep(CharacterScElm& character, bool wasReplaced);

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    bool m_wasReplaced;
    Waits::Hold m_wait;
    int m_ticks = 0;
};

}  // namespace Quest
