#pragma once

#include "scenes/menu/MiscMenuBaseScene.h"

// The list of those texts. It is pushed.
class DocumentMenuScene : public MiscMenuBaseScene {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

private:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;
};
