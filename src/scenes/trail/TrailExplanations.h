#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/trail/TrailGrid.h"

class MstTrailEventBossRewardModel;
class RZNormalScene;

// What a grid is, for whoever meets one of its kind for the first time: the picture, and its popup.
std::string getTrailGuide(const TrailGrid& grid);
// What its button says.
enum class GuideEnd { Ok, Close };
void showTrailGuide(RZNormalScene& screen, const std::string& picture,
                    const std::function<void()>& closed, GuideEnd end = GuideEnd::Ok);

// Explains what lies on this grid, or who stands there.
void explainTrailGrid(RZNormalScene& screen, const TrailGrid& grid);

// What the beaten boss has given.
void showClearRewards(RZNormalScene& screen, const std::vector<MstTrailEventBossRewardModel>& rows,
                      int level, const std::function<void()>& closed);
