#pragma once

#include "engine/Geometry.h"
#include "ui/scroll/TouchScrollBarBody.h"

class LTScrollView;
namespace lussetApp::ui {
class ScrolledItems;
class WNListView;
}  // namespace lussetApp::ui
class RZTouchScrollBar;

// What the scrolling lists of all screens share.
namespace UtilityForList {

struct ScrollBarSettings {
    // From the parent's right edge to the track's middle; from the window's where it has no size.
    float rightInset = 12;
    // 0 for the view's whole height; a shorter track ends at its top.
    float trackLength = 0;
    ScrollBarMargins touchMargins;
    // Share of the tab's picture that is shown, from its top.
    float tabHeightRate = 1;
};

// The usual bar at the right of a scroll view, in their parent. Null when a picture is missing.
RZTouchScrollBar* addVerticalScrollBar(engine::Node* parent, lussetApp::ui::WNScrollView* view,
                                       int tag = -1, const ScrollBarSettings& settings = {});
// The same for a list on a screen of its own, where the common layout has the bar.
RZTouchScrollBar* addVerticalScrollBar(engine::Node* parent, lussetApp::ui::ScrolledItems* list,
                                       int tag = -1, float xOffset = 0);

// A row of a list comes in from the right, a little later than the one before it.
void setNodeActionSlideinForListItem(int index, engine::Node* node);
// The first rows of a list do; below 0 for all.
void setListViewSlidein(const lussetApp::ui::WNListView* list, int count = -1);

}  // namespace UtilityForList

namespace UtilityForScroll {

// A window on the content, which it shows from the top.
LTScrollView* createScrollView(const engine::Size& viewSize, engine::Node* content);

}  // namespace UtilityForScroll
