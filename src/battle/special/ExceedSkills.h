#pragma once

namespace Quest {

class Actor;
struct Battle;
struct ExceedReach;
struct Outcome;
struct TeamStatus;

// Whether something has made the character's exceed skill usable; captains have theirs, and others
// whose skill says so.
bool isExceedReady(const Battle& battle, const Actor& actor);
// What some of their conditions count: skills that were used, and attacks against a weakness. Most
// count only what the character has done himself.
enum class ExceedCount { SkillUses, WeaknessAttacks };
void countForExceed(Battle& battle, const Actor& who, ExceedCount count);
// A few skills have an animation of their own.
bool hasExceedAnimation(const Actor& actor);
// Some exceed skills need a captain: others can never use them, and needn't know of them.
bool mayExceed(const Actor& actor);
bool isExceedNew(const Actor& actor);
// The next ally whose exceed skill can be used and hasn't been announced yet; null without one.
Actor* announceExceed(Battle& battle);
// For the rest of the battle the party is stronger by attributes, types or both.
void exceed(Battle& battle, Actor& user, Outcome& outcome);
void strengthen(TeamStatus& party, const ExceedReach& reach);

}  // namespace Quest
