#pragma once

namespace engine {
class Touch;
}

namespace lussetApp::ui {

class WNListView;
class WNListViewItem;

struct WNListViewEventArgs {
    // Null when the scroll view gave it up.
    engine::Touch* touch;
    WNListViewItem* item;
    // A listener that sets it hears no more of this touch.
    bool handled = false;
};

// Follows the touches of a list's items.
class WNListViewEventListener {
public:
    virtual ~WNListViewEventListener() = default;

    virtual void itemTouchBegan(WNListView* list, WNListViewEventArgs* args) {}
    // False holds the content for this move.
    virtual bool itemTouchWillMove(WNListView* list, WNListViewEventArgs* args) { return true; }
    virtual void itemTouchMoved(WNListView* list, WNListViewEventArgs* args) {}
    virtual void itemTouchCancelled(WNListView* list, WNListViewEventArgs* args) {}
    virtual void itemTouchEnded(WNListView* list, WNListViewEventArgs* args) {}
    // After the end of a touch that was a tap.
    virtual void itemTouchSelected(WNListView* list, WNListViewEventArgs* args) {}
    virtual void itemLongTouched(WNListView* list, WNListViewEventArgs* args) {}
};

}  // namespace lussetApp::ui
