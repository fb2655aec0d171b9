#pragma once

#include "scenes/ranking/Ranking.h"
#include "ui/reward/RewardGroups.h"
#include "ui/scene/RZNormalScene.h"

// What the screen of an event's rewards shows.
struct RewardsPage {
    struct Line {
        std::string text;  // with tags
        engine::Point place;
        // 0 where it begins there, 1 where it ends there.
        float anchor = 0.5f;
    };
    struct Tab {
        Ranking::Picture chosen = {};
        std::string other = {};
        std::function<std::vector<RewardGroup>()> createGroups;
        std::vector<Line> lines = {};  // above the list
        std::string ground = {};       // of all tabs
    };

    std::string title;
    std::string background = {};
    std::string music = {};  // else that of before goes on
    float darkness = 0;
    HEADER_TYPE header = HEADER_NORMAL;
    std::vector<Ranking::Picture> grounds = {};
    engine::Point tabsPlace = {160, 357};
    RewardListLook look = {};
    engine::Rect area{14, 25, 300, 294};
    std::vector<Tab> tabs;
    size_t firstTab = 0;
    Ranking::Help help = {};
    Ranking::Picture rankingButton = {};
    // Null without a button.
    std::function<RZSceneBase*()> createRanking = {};
    std::function<RZSceneBase*()> createBack = {};
};

class RewardsScene : public RZNormalScene {
public:
    explicit RewardsScene(RewardsPage page) : m_page(std::move(page)), m_tab(m_page.firstTab) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void show();

    const RewardsPage m_page;
    size_t m_tab;
    engine::Node* m_content = nullptr;  // a child
};
