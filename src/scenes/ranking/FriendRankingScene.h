#pragma once

#include <vector>

#include "framework/ui/list/WNPager.h"
#include "scenes/ranking/FriendRankingPage.h"
#include "ui/scene/RZNormalScene.h"

// The rankings among friends, a page for each.
class FriendRankingScene : public RZNormalScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void fetch();
    void build();
    void turn(int direction);
    void switchBoards();
    void showHelp();
    void goToQuest(int questId);

    FriendRankingPage::Players m_players;
    std::vector<MstFellowRankModel> m_rankings;
    size_t m_index = 0;
    bool m_isLong = false;
    // Children.
    lussetApp::ui::WNPager* m_pager = nullptr;
    std::vector<FriendRankingPage*> m_pages;
};

// Comes before it: somebody tells of the rankings in which the player hasn't taken part yet.
class FriendRankingOpeningScene : public RZNormalScene {
public:
    void initAppearance() override;

private:
    void showNext();
    void leave();

    std::vector<MstFellowRankModel> m_news;
    size_t m_shown = 0;
};
