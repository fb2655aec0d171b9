#pragma once

#include "battle/elements/BaseScreenElement.h"

namespace Quest {

class Actor;

// What a member's skill does and when it can be used, while a finger rests on its chip.
class SkillWindow : public BaseScreenElement {
public:
    SkillWindow(BattleRun& run, const Actor& actor);
    void tick() override {}
};

}  // namespace Quest
