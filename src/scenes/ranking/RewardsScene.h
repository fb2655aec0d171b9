#pragma once

#include "scenes/ranking/Ranking.h"
#include "ui/reward/RewardGroups.h"
#include "ui/scene/RZNormalScene.h"

// What the screen of an event's rewards shows.
struct RewardsPage {
    struct Line {
        std::string text;  // may have tags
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
        bool isOpen = true;
    };

    std::string title;
    const UtilityForScene::TitleLook* titleLook = nullptr;  // where it isn't the usual one
    std::string information = {};                           // in the bar
    std::string background = {};
    std::string music = {};  // without it the music goes on
    float darkness = 0;
    HEADER_TYPE header = HEADER_NORMAL;
    bool hidesHeader = false;
    // Animations in which the screen comes and goes.
    const char* entrance = nullptr;
    const char* exit = nullptr;
    FOOTER_MENU_KEY section = FOOTER_MENU_NONE;
    std::vector<Ranking::Picture> grounds = {};
    engine::Point tabsPlace = {160, 357};
    RewardListLook look = {};
    engine::Rect area{14, 25, 300, 294};
    std::vector<Tab> tabs;
    size_t firstTab = 0;
    std::string cursor = {};         // on the chosen tab
    engine::Point cursorPlace = {};  // from its middle
    // Where a tab leads that belongs to another screen.
    std::function<RZSceneBase*(size_t tab)> createForTab = {};
    Ranking::Help help = {};
    Ranking::Picture rankingButton = {};
    // Null without a button.
    std::function<RZSceneBase*()> createRanking = {};
    // Its name leads to the rewards of other leagues.
    std::optional<Ranking::League> league = {};
    std::function<void(RZNormalScene& screen, size_t tab)> chooseOther = {};
    // The ranking lies below; else it takes this screen's place.
    bool isAboveRanking = false;
    std::function<RZSceneBase*()> createBack = {};
};

class RewardsScene : public RZNormalScene {
public:
    explicit RewardsScene(RewardsPage page) : m_page(std::move(page)), m_tab(m_page.firstTab) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void show();
    void choose(size_t tab);

    const RewardsPage m_page;
    size_t m_tab;
    engine::Node* m_content = nullptr;  // a child
};
