#pragma once

#include <string>

namespace Quest {

class Actor;
struct Battle;
struct Skill;

// What stands under the description of a member's skill at a stage: the numbers on which it depends
// now, and those that its first effect and its first condition look at. Each begins with a line
// break.
std::string skillNotes(const Battle& battle, const Actor& member, int stage);
std::string liveNotes(const Battle& battle, const Actor& member, int stage);
// Why the skill would do less than it says, and the numbers that are still of use then.
struct SkillWarning {
    std::string text;
    std::string numbers;
};
SkillWarning warningOf(Battle& battle, const Actor& member, int stage);
// How far an exceed skill is from being ready, while it waits for that.
std::string exceedNotes(const Battle& battle, const Actor& member);

}  // namespace Quest
