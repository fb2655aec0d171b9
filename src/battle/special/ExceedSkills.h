#pragma once

namespace Quest {

class Actor;
struct Battle;

// Whether something has made the character's exceed skill usable; captains have theirs, and others
// whose skill says so.
bool isExceedReady(const Battle& battle, const Actor& actor);

}  // namespace Quest
