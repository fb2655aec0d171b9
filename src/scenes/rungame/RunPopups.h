#pragma once

#include <functional>

#include "resources/HeldResources.h"

class RZNormalScene;

// What the entrance to the run and the run itself have in common.

// The runner, those who come towards him, and the land; calls "done" in any case.
void loadRunResources(RZNormalScene& screen, HeldResources& resources, const FastDelegate0& done);
void showRunHelp(RZNormalScene& screen);
// Without a right to run the player is offered some first; then he has to press again.
void recoverRunRights(RZNormalScene& screen, const std::function<void()>& recovered);
// Takes a right and shows the run, or whatever a refusal leads to. Another run that was under way
// is over.
void startRun(RZNormalScene& screen);

// Asks whether he wants to spend a right on another run; this one may still be under way.
void askForNextRun(RZNormalScene& screen, bool isUnderWay);
