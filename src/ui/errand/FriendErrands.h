#pragma once

class RZNormalScene;

// The errands that the player does for himself and the friend who has invited him.
namespace FriendErrands {

bool areThere();
void show(RZNormalScene& screen);

}  // namespace FriendErrands
