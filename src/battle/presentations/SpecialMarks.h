#pragma once

#include <vector>

namespace Quest {

class Actor;
class BattleRun;
struct SkillEffect;

// What a special skill has given its user, one mark after the other over him. Those of a second one
// stand below.
void showSpecialMarks(BattleRun& run, Actor& user, const std::vector<SkillEffect>& effects,
                      bool isSecond = false);
// What fellows add to a super cooperation; what several give alike is seen once.
void showFellowMarks(BattleRun& run, const std::vector<Actor*>& fellows);

}  // namespace Quest
