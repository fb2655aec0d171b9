#pragma once

#include <vector>

#include "framework/ui/list/WNListViewEventListener.h"
#include "text/FontCodes.h"
#include "ui/scene/RZNormalScene.h"

// A screen whose content is a list of wide buttons.
class MiscMenuBaseScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    struct MiscButton {
        std::string label;
        int tag;
        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_18;
    };

    void itemTouchBegan(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    // Below the title, so high.
    lussetApp::ui::WNListView* addScrollView(const std::vector<MiscButton>& buttons, float height);
};
