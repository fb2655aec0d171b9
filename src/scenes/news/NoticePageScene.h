#pragma once

#include "data/character/EventCharacterBoosts.h"
#include "framework/ui/list/WNListViewEventListener.h"
#include "resources/HeldResources.h"
#include "resources/TinyResourceController.h"
#include "scenes/news/NoticeCards.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

// What the operators tell on a page: titles, pictures and texts below each other. Lies over the
// screen that opened it, but for the page of the next board game.
class NoticePageScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    explicit NoticePageScene(NoticePage page, bool hasFooter = false);

private:
    void initAppearance() override;
    void backButtonPressed() override;
    void leave();
    bool isOfBoardGame() const { return m_page >= NoticePage::BoardGame; }
    void loadCharacters();
    void showList();
    void addExchange();
    void editCrews();
    // Texts may hold links.
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

    const NoticePage m_page;
    const bool m_hasFooter;
    TinyResourceController m_pictures;
    HeldResources m_characters;
    std::vector<NoticeEntry> m_entries;
    NoticeCards m_cards;
    std::optional<EventCharacterBoosts::BoardGameNews> m_boosts;
};
