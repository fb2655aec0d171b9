#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct Skill;

// What a special skill has given its user, one mark after the other over him. Those of a second one
// stand below.
void showSpecialMarks(BattleRun& run, Actor& user, const Skill& skill, bool isSecond = false);

}  // namespace Quest
