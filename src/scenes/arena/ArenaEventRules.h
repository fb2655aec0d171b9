#pragma once

class RZNormalScene;

// The rules of the running event of alliances in the arena, and who raises the score.
namespace ArenaEventRules {

void show(RZNormalScene& screen);

}  // namespace ArenaEventRules
