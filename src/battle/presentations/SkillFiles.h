#pragma once

#include <string>

namespace Quest {

class Actor;
struct SkillEffect;

// The animation that shows an effect on whoever it strikes, without its ending; empty when nothing
// is shown.
std::string effectAnimation(const Actor& user, const SkillEffect& effect);
// The same where the user's skill has an animation of its own, which brings its own blows.
std::string ownEffectAnimation(const Actor& user, const SkillEffect& effect);

// A blow of the user's kind, mirrored for one that strikes the party.
std::string blowAnimation(const Actor& user, bool isMirrored);

// "motion_0001_skill.ssd" for "skill"; mirrored for enemies where there is such a file.
std::string motionFile(const Actor& user, const std::string& what);
// The picture of the character that cut-ins show.
std::string portraitOf(const Actor& actor);

}  // namespace Quest
