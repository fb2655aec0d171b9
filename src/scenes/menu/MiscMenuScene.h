#pragma once

#include <functional>

#include "scenes/menu/MiscMenuBaseScene.h"

// The other menu: settings, help, account and all that has no place elsewhere.
class MiscMenuScene : public MiscMenuBaseScene {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;
    void callbackFromPopScene() override;

private:
    struct Entry;
    static const Entry kEntries[];

    // True while a tapped entry is still shown as pressed.
    bool m_isLeaving = false;
    lussetApp::ui::WNListView* m_list = nullptr;  // a child
};
