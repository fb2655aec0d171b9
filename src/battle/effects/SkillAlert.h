#pragma once

#include <string>

#include "battle/elements/BaseScreenElement.h"

namespace Quest {

// Says in a small window why a skill can't be used. Goes after a moment, or with the next touch.
class SkillAlert : public BaseScreenElement {
public:
    SkillAlert(BattleRun& run, const std::string& text);

    void tick() override;
    bool message(const Message& message) override;

private:
    int m_ticksLeft;
};

}  // namespace Quest
