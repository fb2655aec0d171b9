#pragma once

#include "scenes/menu/MiscMenuBaseScene.h"

// The support menu of the title, for players who can't get into the game.
class TitleMenuScene : public MiscMenuBaseScene {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;
};
