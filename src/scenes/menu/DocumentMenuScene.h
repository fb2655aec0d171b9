#pragma once

#include "scenes/menu/MiscMenuBaseScene.h"

// The list of texts that the law or the operators ask for. Lies over the screen that opened it.
class DocumentMenuScene : public MiscMenuBaseScene {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

private:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;
};
