#pragma once

#include <vector>

#include "framework/ui/list/WNListViewEventListener.h"
#include "scenes/menu/MenuPageScene.h"
#include "text/FontCodes.h"

// A screen whose content is a list of wide buttons.
class MiscMenuBaseScene : public MenuPageScene, public lussetApp::ui::WNListViewEventListener {
public:
    struct MiscButton {
        std::string label;
        int tag;
        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_18;
    };

    void itemTouchBegan(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    using MenuPageScene::MenuPageScene;

    // Adds the list of buttons below the title, with that height.
    lussetApp::ui::WNListView* addScrollView(const std::vector<MiscButton>& buttons, float height);
};
