#pragma once

#include <functional>

class RZNormalScene;

// Whom the player has brought into the game, and how he brings more.
namespace InviteesPopup {

void open(RZNormalScene& screen, std::function<void()> closed);

}  // namespace InviteesPopup
