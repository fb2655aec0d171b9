/*
 * Declares the node that owns the stamp numbers and the callback, and that is itself the listener
 * its list draws from and reports to.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"
#include "framework/ui/list/WNVirtualListView.h"

// A grid of chat stamps to tap.
class StampPicker : public engine::Node, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    static StampPicker* create(const engine::Size& size, std::vector<int> stamps,
                               std::function<void(int stamp)> picked, float topMargin = 0);

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

    // The using line keeps Node's own init overloads visible, which this one would hide.
    bool init(const engine::Size& size, std::vector<int> stamps,
              std::function<void(int stamp)> picked, float topMargin);
    using Node::init;

private:
    // Set before the list is made, and indexed by the list's item index.
    std::vector<int> m_stamps;
    // Gets the stamp itself, not its index.
    std::function<void(int stamp)> m_picked;
};
