#pragma once

namespace Quest {

class Actor;
class BattleRun;

// Some don't run to their target, but draw it to themselves until they have struck.
bool isPuller(const Actor& actor);
// A paralysed puller only takes his stand, and draws nobody.
void pull(const BattleRun& run, Actor& puller, const Actor& target);
// Does nothing to whom nobody has drawn.
void letGo(const BattleRun& run, const Actor* target);

}  // namespace Quest
