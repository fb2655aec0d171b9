#pragma once

#include "scenes/errand/ErrandLists.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

// All errands of the player, by their kinds. Lies over the screen that opened it.
class ErrandScene : public RZNormalScene {
public:
    // "isForced" tells him why it opened by itself.
    explicit ErrandScene(ErrandEntrance entrance, bool isForced = false)
        : m_entrance(entrance), m_isForced(isForced) {}

    void keyBackClickedForScene() override;

private:
    void initAppearance() override;

    void addTabs();
    void openFirst();
    // Explains the errands on the first visit.
    void explain();
    void showBanner(int64_t groupId);
    void show(ErrandLists::Tab tab);
    void showGroup(const ErrandGroup& group);
    // Makes the list anew, from what the errands say now.
    void rebuild();
    void receive(const Errand& panelEnd);
    void sayWhy(bool areRookies);
    void goBack();
    void leave();

    const ErrandEntrance m_entrance;
    const bool m_isForced;
    ErrandLists::Tab m_tab = ErrandLists::Tab::Grade;
    int64_t m_groupId = 0;  // of the open group; 0 for the whole list
    // Children.
    engine::Node* m_tabs = nullptr;
    engine::Node* m_list = nullptr;
    lussetApp::ui::WNListView* m_rows = nullptr;  // in the list
    engine::Node* m_backButton = nullptr;
};
