#pragma once

#include "data/growth/AutoReinforceManager.h"

class RZNormalScene;

// What the player is asked around the automatic power-up.
namespace AutoReinforceQuestions {

// Asks which characters the power-up shall look at; leads on to the plan.
void askForCategory(RZNormalScene& screen);

// Shows everything that the power-up takes; "yes" runs it.
void confirm(RZNormalScene& screen, std::function<void()> yes);

// Adds the button beside the screen's title.
void addHelpButton(RZNormalScene& screen);

}  // namespace AutoReinforceQuestions
