#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct Skill;

// What a special skill has given its user, one mark after the other over him.
void showSpecialMarks(BattleRun& run, Actor& user, const Skill& skill);

}  // namespace Quest
