#pragma once

#include "db/models/master/world/MstScenarioLogbookModel.h"
#include "resources/HeldResources.h"
#include "scenes/menu/MiscMenuBaseScene.h"

class CharacterBoxLayer;

// Leads to the two logbooks.
class LogbookScene : public MiscMenuBaseScene {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;
};

// All characters that there are; who was ever owned can be looked at.
class CharacterLogbookScene : public RZNormalScene {
public:
    void callbackFromPopScene() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    CharacterBoxLayer* m_box = nullptr;  // a child
};

// The stories that the player has read, in folders.
class StoryLogbookScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    static constexpr int kTop = -1;

    void open();
    void showFolder(int id);
    void play(const ScenarioLogbookItem& item);

    HeldResources m_maps;  // that lie behind some stories
    int m_folder = kTop;
    std::vector<ScenarioLogbookItem> m_items;
    // Children; the last one while a story plays.
    engine::Node* m_list = nullptr;
    lussetApp::ui::WNListView* m_rows = nullptr;
    engine::Node* m_stage = nullptr;
};
