#pragma once

#include <functional>

class RZPopupWindow;

// What a grown character can do next.
enum class GrowthGuide { Evolution, SuperEvolution, LimitBreak, LevelReinforce };

// Asks whether the player wants to go on with that. The caller shows it, and closes it in both
// answers.
RZPopupWindow* createGrowthGuidePopup(GrowthGuide guide, const std::function<void()>& yes,
                                      const std::function<void()>& no, int priority);
