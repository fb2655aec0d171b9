#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// The popup that explains skills of all sorts: a title with a level, and texts one below the other,
// which scroll when there is no room. Tabs switch between several lists of them.
struct SkillPopup {
    static constexpr int OK_TAG = 99;
    static constexpr int DETAIL_TAG = 98;  // the button for more words

    struct Section {
        std::string text;
        std::string bar = "common_list_header.png";  // above the text; empty for none
        std::string heading = {};                    // on the bar
        float headingLeft = 0;                       // where it begins, 0 for the middle
        std::string note = {};                       // a few words at the bar's right
        int level = 0;                               // its badge at the bar's left, 0 for none
        int plus = 0;                                // behind that badge
        std::string badge = {};                      // another picture there
        std::string figure = {};                     // at the bar's right, in its frame
        std::string figureFrame = {};
        engine::Ref<engine::Node> node = {};  // below the text
        std::string detail = {};  // the text in more words; a button on the bar changes them
    };
    using Sections = std::vector<Section>;

    struct Tab {
        Sections sections;
        std::string label = {};
        float labelLeft = 0;  // behind the picture's own sign, 0 for the middle
        std::string picture = "character_detail_supercoop_tab_off.png";
        std::string currentPicture = "character_detail_supercoop_tab.png";
    };

    std::string title = {};
    std::string level = {};  // below the title, with tags
    // Behind the title, or instead of it when that is empty.
    std::string titlePicture = {};
    int titleNumber = 0;                  // on that picture, 0 for none
    engine::Ref<engine::Node> icon = {};  // left of the title on its picture
    bool isLocked = false;
    engine::Ref<engine::Node> sign = {};  // above the texts
    engine::Ref<engine::Node> foot = {};  // below them
    std::vector<Tab> tabs;                // a single one without a label isn't shown as such
    size_t currentTab = 0;
    bool areTabsFixed = false;  // the others are only seen
    std::string tabSound = "se_tap_ok.ogg";

    RZPopupWindow* create(const TapAction& okAction, int priority) const;
    // The texts alone, at their whole height.
    static engine::Node* createTexts(const Sections& sections);
};

// "Lv.3 (Max Lv.9)".
std::string skillLevelText(int level, int maxLevel);
