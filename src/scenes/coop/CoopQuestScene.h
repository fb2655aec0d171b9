/*
 * Declares the scene that lays out quests and group banners as rows on one of two pages, and takes
 * a tap from its row through to choosing a quest.
 */
#pragma once

#include "data/coop/CoopQuests.h"
#include "resources/HeldResources.h"
#include "scenes/coop/CoopScene.h"

class CoopHeader;
class RowList;

// The quests for two, on two pages.
class CoopQuestScene : public CoopScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;
    std::function<RZSceneBase*()> getWayBack() const override;

private:
    enum Page { MAIN, EVENTS };
    // A quest, or the banner above those of a group.
    struct Row {
        // Stays null unless it is set, so a row that holds just a banner has no quest to read and
        // must be told apart first.
        const CoopQuest* quest = nullptr;
        std::string banner;
    };

    void build();
    void addTabs();
    void addErrands();
    void show(Page page);
    bool isEmpty(Page page) const;
    engine::Node* createRow(const Row& row) const;
    void tapped(const Row& row, engine::Node& node, const engine::Point& place);
    void choose(const QuestInfo& quest);
    void saveCrews(const QuestInfo& quest);

    CoopQuests m_quests;
    std::vector<Row> m_rows;
    HeldResources m_resources;
    Page m_page = MAIN;
    // Children.
    CoopHeader* m_header = nullptr;
    RowList* m_list = nullptr;
    engine::Node* m_tabs = nullptr;
};
