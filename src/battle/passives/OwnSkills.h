#pragma once

namespace Quest {

class Actor;
struct Battle;

// Whether anything that the character's skill does by itself counts now: its skill as captain, or
// those as a member.
bool isOwnSkillActing(const Battle& battle, const Actor& actor);

}  // namespace Quest
