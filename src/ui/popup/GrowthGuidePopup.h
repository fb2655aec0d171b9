#pragma once

#include <functional>

#include "data/growth/GrowthGuide.h"

class RZPopupWindow;

// Asks whether the player wants to go on with what the guide names. The caller shows it, and closes
// it in both answers.
RZPopupWindow* createGrowthGuidePopup(GrowthGuide guide, const std::function<void()>& yes,
                                      const std::function<void()>& no, int priority);
