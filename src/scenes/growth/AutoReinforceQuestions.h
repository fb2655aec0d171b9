#pragma once

#include "data/growth/AutoReinforceManager.h"

class RZNormalScene;

// What the player is asked around the automatic power-up.
namespace AutoReinforceQuestions {

// Which characters it shall look at; leads on to the plan.
void askForCategory(RZNormalScene& screen);

// Everything that it takes; "yes" runs it.
void confirm(RZNormalScene& screen, std::function<void()> yes);

// Beside the screen's title.
void addHelpButton(RZNormalScene& screen);

}  // namespace AutoReinforceQuestions
