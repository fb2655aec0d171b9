#pragma once

#include "data/boardgame/BoardGame.h"

namespace engine {
class Node;
}
class RZNormalScene;

// What the player is asked when a boss awaits him. The cards are for the screen to add, under the
// button for the pause; the game gets the answer.
namespace BossQuestions {

engine::Node* createForIntruder(RZNormalScene& screen, BoardGame& game, const BoardStep& step);
engine::Node* createForBoss(RZNormalScene& screen, BoardGame& game, const BoardStep& step);

// Without a boss nothing is left to do here: the player is asked until he agrees to leave.
void askToLeave(RZNormalScene& screen, BoardGame& game, bool hasBoss);

}  // namespace BossQuestions
