#pragma once

#include "scenes/ranking/Ranking.h"
#include "ui/scene/RZNormalScene.h"

class RankingLists;

// Any ranking, on a screen of its own.
class RankingScene : public RZNormalScene {
public:
    explicit RankingScene(Ranking ranking) : m_ranking(std::move(ranking)) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void addFrame();
    void openRewards();

    const Ranking m_ranking;
    RankingLists* m_lists = nullptr;  // a child
};
