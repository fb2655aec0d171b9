#pragma once

#include "data/character/SkillFilterMenus.h"
#include "engine/Node.h"
#include "framework/ui/scroll/WNScrollEventListener.h"
#include "ui/character/SortFilterPlace.h"
#include "ui/widgets/ScrolledButtons.h"

class FilterColumn;
class LTScrollView;
class RZSceneBase;

// Where the player chooses in which order a list stands and whom it shows. Bright buttons are
// chosen.
class SortFilterPopup : public engine::Node, public lussetApp::ui::WNScrollEventListener {
public:
    struct Options {
        // Without any there are only filters.
        std::vector<int> orders = {};
        bool hasArenaFilters = false;
        bool hasTags = true;
        // How it was left the last time, which it keeps up to date; null to begin anew.
        SortFilterPlace* place = nullptr;
        // Opens the choice of words over itself.
        RZSceneBase* screen = nullptr;
        // The player has confirmed his choice; whether he ever saw the filters.
        std::function<void(const SortFilterCondition& condition, bool hasSeenFilters)> done = {};
        int priority = 0;
    };
    static SortFilterPopup* create(const SortFilterCondition& condition, Options options);
    bool init(const SortFilterCondition& condition, Options options);
    using Node::init;

    // The orders for lists of what the player has.
    static const std::vector<int>& boxOrders();

    void scrollViewDidScroll(lussetApp::ui::WNScrollView* view) override;
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch*) override { m_buttons.touchCancelled(); }
    void scrollViewTouchForceCancelled() override { m_buttons.touchCancelled(); }

private:
    enum Tab { TAB_ORDERS, TAB_FILTERS };

    SortFilterPlace& place() { return m_options.place ? *m_options.place : m_ownPlace; }
    // Makes what the tab shows anew, so far from its top.
    void show(float fromTop);
    void showFilters() { show(getFromTop()); }
    float getFromTop() const;
    engine::Node* createTabs();
    void addOrders(FilterColumn& column);
    void addFilters(FilterColumn& column);
    void addSkillMenus(FilterColumn& column);
    void addSkillItems(FilterColumn& column, int category, const SkillFilterMenu& menu);
    // The arrow that opens or closes a menu.
    engine::Node* createFold(FilterColumn& column, const std::pair<int, int>& menu);
    void addTags(FilterColumn& column);
    void addParties(FilterColumn& column);
    void chooseTags();
    void confirm();

    SortFilterCondition m_condition;
    Options m_options;
    ChosenSkillItems m_skillItems;
    SortFilterPlace m_ownPlace;
    bool m_hasSeenFilters = false;
    ScrolledButtons m_buttons;
    // Children.
    engine::Node* m_base = nullptr;
    LTScrollView* m_scroll = nullptr;
};
