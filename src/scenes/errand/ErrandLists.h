#pragma once

#include <functional>

#include "data/errand/ErrandBook.h"

namespace lussetApp::ui {
class WNListView;
}

// What the lists of the errands' screen show, from the top down.
namespace ErrandLists {

enum class Tab { Grade, Daily, Special, Panel, Premium };

struct Taps {
    int priority = 0;
    std::function<void(const Errand& errand)> errand;
    std::function<void(int64_t groupId)> group;
    // A panel: a part that isn't done leads to its errand, a whole one gives its gift.
    std::function<void(const Errand& end)> wholePanel;
};

// Whether the list has something new to the player, or something that waits for him.
bool hasNews(Tab tab);

// Filling a list counts as having seen it.
void fill(lussetApp::ui::WNListView& list, Tab tab, const Taps& taps);
// One group of the special errands or panels.
void fill(lussetApp::ui::WNListView& list, const ErrandGroup& group, const Taps& taps);

}  // namespace ErrandLists
