#pragma once

#include "framework/core/FastDelegate.h"

class RZNormalScene;

// A voyage over the board that runs by itself, and what the player does about it.
namespace BoardExpeditionMenu {

// Sends the crew away, calls it back or takes what it has brought; "renew" makes the screen anew.
void open(RZNormalScene& screen, const FastDelegate0& renew);

}  // namespace BoardExpeditionMenu
