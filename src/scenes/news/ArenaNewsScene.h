#pragma once

#include "resources/HeldResources.h"
#include "resources/TinyResourceController.h"
#include "scenes/news/NoticeCards.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

// What the operators tell of the arena's season and of the one that comes next: reward, rules,
// characters with a bonus. Lies over the screen that opened it.
class ArenaNewsScene : public RZNormalScene {
public:
    explicit ArenaNewsScene(const ArenaNews& news);

private:
    void initAppearance() override;
    void backButtonPressed() override;

    void addWays();
    void choose(size_t index);
    bool isNowOpen() const;
    void loadCharacters();
    void showSeason();
    void addTabs();
    engine::Node* createTab(const rzlayout::Layout& look, bool isChosen, size_t index);

    ArenaNews m_news;
    TinyResourceController m_pictures;
    HeldResources m_characters;
    NoticeCards m_cards;
    std::vector<NoticeEntry> m_entries;  // the season, and the next one if it is announced
    size_t m_chosen = 0;
    // Children.
    engine::Node* m_tabs = nullptr;
    engine::Node* m_season = nullptr;
};
