#pragma once

#include <functional>
#include <vector>

#include "ui/options/OptionSwitches.h"

class RZNormalScene;

// Some switches and the volumes, over a game that waits.
void showOptions(RZNormalScene& screen, const std::vector<OptionSwitch>& switches,
                 const std::function<void()>& changed = {});
