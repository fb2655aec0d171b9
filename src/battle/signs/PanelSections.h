#pragma once

namespace Quest {

class Actor;
class HelpColumn;

// A frame for each kind of skill that a character has besides its own, with what the skill does.
void addSkillSections(HelpColumn& column, const Actor& actor);

}  // namespace Quest
