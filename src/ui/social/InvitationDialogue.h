#pragma once

#include <functional>

class RZNormalScene;

// Somebody new names who has brought him into the game, or answers who has asked for him.
namespace InvitationDialogue {

// "accepted" follows once the friend's errands have begun and the gifts were shown.
void open(RZNormalScene& screen, std::function<void()> accepted);

}  // namespace InvitationDialogue
