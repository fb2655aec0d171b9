#pragma once

#include <string>

namespace Quest {

class Actor;
struct Battle;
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
// The picture of the character that cut-ins show, of a kind: "r", "r2", "f", "c1". A toy has its
// own. Where several share a place all of them are seen, or who of them stands there.
std::string portraitOf(const Battle& battle, const Actor& actor, const std::string& kind = "r");
std::string ownPortraitOf(const Battle& battle, const Actor& actor, const std::string& kind = "r");

}  // namespace Quest
