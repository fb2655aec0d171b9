#pragma once

class MstZurovezEraroModel;
class RZNormalScene;

// What can be won in the arena's season: for taking part, and for the place in each phase. The
// phase that runs is marked.
namespace RewardOverview {

void show(RZNormalScene& screen, const MstZurovezEraroModel& season, int stageNum);

}  // namespace RewardOverview
