#pragma once

#include <functional>
#include <vector>

#include "data/event/EventOpenInfo.h"
#include "engine/Layer.h"
#include "engine/controls/EditBox.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/character/CharacterListing.h"

class FilterFlag;
class RZMenuItemSprite;
class RZPopupEditBox;

// The old events that the player can open again, by the faces of those who await him there: sort by
// sort, each with its price. Names can be searched for; what else he filters by is remembered.
class EventLibraryList : public engine::Layer,
                         public engine::EditBoxDelegate,
                         public lussetApp::ui::WNVirtualListViewEventListener {
public:
    using Tapped = std::function<void(const EventOpenInfo&)>;

    // "held" is called when a finger rests on a face.
    static EventLibraryList* create(std::vector<EventOpenInfo> events, Tapped tapped, Tapped held);
    bool init(std::vector<EventOpenInfo> events, Tapped tapped, Tapped held);
    using Layer::init;

    const std::vector<EventOpenInfo>& getShownEvents() const { return m_events; }
    const SortFilterCondition& getCondition() const { return m_listing.getCondition(); }
    SortFilterCondition getConditionToChange() const { return m_listing.getConditionToChange(); }
    void setCondition(const SortFilterCondition& condition, bool hasSeenFilters);

    void editBoxReturn(engine::EditBox* box) override;
    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void listViewDidScroll(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNScrollView* scrollView) override;
    void itemLongTouched(lussetApp::ui::WNVirtualListView* view,
                         lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    void addSearch();
    void searchFor(const std::string& name);
    void filter();
    // Filters anew. The list begins at its top when another number of events passes.
    void showOthers();
    void showEvents();
    engine::Node* createCaption(EVENT_OPEN_TYPE type) const;
    std::string noneText() const;

    std::vector<EventOpenInfo> m_all;
    std::vector<EventOpenInfo> m_events;
    Tapped m_tapped;
    Tapped m_held;
    // Used only for its condition, as the events aren't characters.
    CharacterListing m_listing{ListConditionModel::EVENT_OPEN_SELECT, {}, 1};
    // Children.
    RZPopupEditBox* m_search = nullptr;
    RZMenuItemSprite* m_clear = nullptr;
    FilterFlag* m_filterFlag = nullptr;
    engine::Node* m_list = nullptr;  // the events that pass the condition
};
