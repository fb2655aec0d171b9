#pragma once

#include "engine/Node.h"

namespace lussetApp::ui {

class WNListView;

// An item of a list, around the node that shows it. It may derive to follow its own touches, and
// may remove itself or its list from inside a call.
class WNListViewItem : public engine::Object {
public:
    explicit WNListViewItem(engine::Node* node) : m_node(node) {}
    ~WNListViewItem() override;

    engine::Node* getNode() const { return m_node; }
    // Its place in the list.
    unsigned getIndex() const { return m_index; }
    void setIndex(unsigned index) { m_index = index; }
    // What the item covers in the list's item container.
    virtual engine::Rect getBoundingBox() const { return m_node->getBoundingBox(); }

    // The touch is null when the scroll view gave it up.
    virtual void itemTouchBegan(WNListView* list, engine::Touch* touch) {}
    // False holds the content for this move.
    virtual bool itemTouchWillMove(WNListView* list, engine::Touch* touch) { return true; }
    virtual void itemTouchMoved(WNListView* list, engine::Touch* touch) {}
    virtual void itemTouchCancelled(WNListView* list, engine::Touch* touch) {}
    virtual void itemTouchEnded(WNListView* list, engine::Touch* touch) {}
    // After the end of a touch that was a tap.
    virtual void itemTouchSelected(WNListView* list, engine::Touch* touch) {}
    virtual void itemLongTouched(WNListView* list, engine::Touch* touch) {}
    // Only what lies near the view has its node in the scene.
    virtual void itemAdded(WNListView* list) {}
    virtual void itemRemoved(WNListView* list) {}

private:
    engine::Ref<engine::Node> m_node;
    unsigned m_index = 0;
};

}  // namespace lussetApp::ui
