#pragma once

#include <string>

class RZSceneBase;

// The quest that was won, once more and in the same way.
namespace QuestRetry {

// Why the player can't have it now; empty when he can.
std::string findObstacle(bool isResumed);
int getStamina();
// Only its screen; the crew and the helper stay.
RZSceneBase* createScene();

}  // namespace QuestRetry
