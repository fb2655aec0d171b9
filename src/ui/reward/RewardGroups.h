#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Layer.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/reward/RewardIcon.h"
#include "ui/util/TouchPriority.h"

class ScreenPopups;
struct Popup;

// What a place, or a number of wins or points gives.
struct RewardGroup {
    struct Gift {
        RewardContent content;
        std::string description;
    };

    std::string condition;  // may have tags
    std::string band;       // the picture behind it, if it has one
    std::string picture;    // in its place, if there is one
    std::string sign;       // before it
    std::string value;      // at the right edge
    std::string digits;     // for a band that bears the words itself
    std::vector<Gift> gifts;
    bool isReached = false;
    // Of a list that has the highest first; it opens at the next one to reach.
    bool isGoal = false;
    bool isOwn = false;         // the player stands here
    bool isStart = false;       // the list opens here, whatever else stands in it
    int64_t missingPoints = 0;  // in a balloon, from 1 on
};

// How the rows look. Places are counted from a row's lower left corner.
struct RewardListLook {
    std::string ground;
    engine::Size size;
    float gap = 10;
    float icon = 45;
    float first = 8;  // where the gifts begin
    float step = 56;
    RewardCount count = RewardCount::Words;
    std::string more = "ZurovezEraro_Ranking_Reward_tab_btn_more.png";
    std::string reached = "mapbattle_rewards_get.png";
    // Whether that mark takes the place of the condition; else it lies across the gifts.
    bool reachedReplacesCondition = false;
    float conditionWidth = 170;
    // Tells on the band how many points are missing, in place of the balloon.
    std::string missingPlate = {};
    int touchPriority = TouchPriority::LIST;  // a popup's list has the popup's own
};

// A list of such groups. A tap on one shows all that it gives.
class RewardGroupList : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    static RewardGroupList* create(const RewardListLook& look, std::vector<RewardGroup> groups,
                                   const engine::Rect& area, ScreenPopups& popups);
    bool init(const RewardListLook& look, std::vector<RewardGroup> groups, const engine::Rect& area,
              ScreenPopups& popups);
    using Layer::init;

    // The row that stands at the upper edge: one that is named, the next goal, the balloon or the
    // player's own.
    static size_t findStart(const std::vector<RewardGroup>& groups);

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    engine::Node* createRow(const RewardGroup& group) const;
    void addCondition(engine::Node* row, const RewardGroup& group) const;
    void addToBand(engine::Node& band, const RewardGroup& group) const;

    RewardListLook m_look;
    std::vector<RewardGroup> m_groups;
    ScreenPopups* m_popups = nullptr;
};

// All that a group gives, with descriptions; the popup of every such list.
Popup createRewardDetails(const RewardGroup& group, std::function<void()> closed = {});
