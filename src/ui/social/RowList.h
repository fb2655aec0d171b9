#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Layer.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/util/TouchPriority.h"

// A list of rows that are made when they come into view, with its scroll bar.
class RowList : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    struct Options {
        engine::Rect area;
        engine::Size rowSize;
        float gap = 2;
        float topMargin = 0;
        float bottomMargin = 0;
        std::function<engine::Node*(size_t index)> createRow;
        // The place is on the screen.
        std::function<void(size_t index, engine::Node& row, const engine::Point& place)> tapped;
        std::function<void(size_t index, engine::Node& row, const engine::Point& place)> held = {};
        // The player pulls it up past its end.
        std::function<void()> pulledPastEnd = {};
        int touchPriority = TouchPriority::LIST;
        std::string whenEmpty = {};  // a notice in place of the rows
    };

    static RowList* create(Options options);
    bool init(Options options);
    using Layer::init;

    // The rows come in from the right; "first" is in view.
    void show(size_t count, bool slidesIn = true, size_t first = 0);
    // There are more of them now, and what is in view stays there.
    void extend(size_t count);
    // Those in view are made anew, and the list stays where it is.
    void refresh();
    void each(const std::function<void(size_t index, engine::Node& row)>& visit) const;

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNVirtualListView* view,
                         lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void listViewDidScroll(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNScrollView* scrollView) override;

private:
    engine::Node* rowAt(int index) const;

    Options m_options;
    bool m_isPulled = false;
    // Children.
    lussetApp::ui::WNVirtualListView* m_list = nullptr;
    engine::Node* m_parts = nullptr;  // the list with its scroll bar
};
