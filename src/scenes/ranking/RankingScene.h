#pragma once

#include "scenes/ranking/Ranking.h"
#include "ui/scene/RZNormalScene.h"

// Any ranking, on a screen of its own.
class RankingScene : public RZNormalScene {
public:
    explicit RankingScene(Ranking ranking) : m_ranking(std::move(ranking)) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void addFrame();
    void leaveFor(const std::function<RZSceneBase*()>& create);

    const Ranking m_ranking;
};
