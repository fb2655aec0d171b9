#pragma once

#include "resources/HeldResources.h"
#include "scenes/questresult/StepScene.h"

namespace QuestResult {
struct FellowRankState;
}

// How a quest has counted in the rankings among friends, one after the other.
class RankingResultScene : public StepScene {
public:
    explicit RankingResultScene(std::function<RZSceneBase*()> next) : m_next(std::move(next)) {}

    // Whether the last quest counts in a ranking that is shown.
    static bool isNeeded();

protected:
    void initLogic() override;

private:
    void updateRankings();
    void build();
    void addRanking(const QuestResult::FellowRankState& state);
    StepQueue::Step tellExpired(const std::string& ranking);

    const std::function<RZSceneBase*()> m_next;
    HeldBack m_unseen;
    HeldResources m_resources;
};
