/*
 * Declares a list that listens to its own list view and turns the view's events into calls of
 * PageTouch: begin with the touched card, then select, hold or letGo.
 */
#pragma once

#include <vector>

#include "framework/ui/list/WNListView.h"
#include "scenes/deck/PageTouch.h"

// Cards one below the other, which scroll if they must.
class CardList : public engine::Layer, public lussetApp::ui::WNListViewEventListener {
public:
    static CardList* create(const engine::Rect& frame, const std::vector<CrewPage*>& cards);
    bool init(const engine::Rect& frame, const std::vector<CrewPage*>& cards);
    using Layer::init;

    // Like findCard and isMoving, this needs a list that init has set up.
    bool isEmpty() const { return m_list->getItems().empty(); }
    engine::Node* findCard(size_t index) const;
    bool isMoving() const { return m_list->isOperating(); }

    void itemTouchBegan(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    // A touch that is cancelled and one that ends are treated alike: the card is let go, and a tap
    // counts only through itemTouchSelected.
    void itemTouchCancelled(lussetApp::ui::WNListView*,
                            lussetApp::ui::WNListViewEventArgs*) override {
        m_touch.letGo();
    }
    void itemTouchEnded(lussetApp::ui::WNListView*, lussetApp::ui::WNListViewEventArgs*) override {
        m_touch.letGo();
    }
    void itemTouchSelected(lussetApp::ui::WNListView*,
                           lussetApp::ui::WNListViewEventArgs*) override {
        m_touch.select();
    }
    void itemLongTouched(lussetApp::ui::WNListView*, lussetApp::ui::WNListViewEventArgs*) override {
        m_touch.hold();
    }

private:
    // Null until init has run.
    lussetApp::ui::WNListView* m_list = nullptr;  // a child
    PageTouch m_touch;
};
