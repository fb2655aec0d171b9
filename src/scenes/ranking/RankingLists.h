#pragma once

#include <map>
#include <memory>

#include "framework/core/AsyncResult.h"
#include "framework/json/JsonTree.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "scenes/ranking/Ranking.h"

// The tabs and lists of a ranking, on a screen of its own or as a part of another one. Its lists
// are asked for once and stay with it; an empty one is asked for again.
class RankingLists : public engine::Node, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    // After each answer; without a list a message stands in its place.
    using Heard = std::function<void(ASYNC_RESULT)>;

    // The caller adds them to the screen.
    static RankingLists* create(RZNormalScene& screen, Ranking ranking, Heard heard);
    // Once it is on the screen.
    void open();
    size_t getTabNumber() const { return m_tab; }

    bool initWith(RZNormalScene& screen, Ranking ranking, Heard heard);
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;

private:
    struct Reply {
        std::vector<JsonTree> pages;
        std::vector<yajl_val> entries;
    };

    void addTabs();
    void choose(size_t tab);
    void toggle();

    const Ranking::Tab& getTab() const { return m_ranking.tabs[m_tab]; }
    const Ranking::List& getList() const { return getTab().lists[m_lists[m_tab]]; }
    void ask();
    void take(const std::string& path, std::shared_ptr<const Reply> reply, ASYNC_RESULT result);
    void show();
    bool isShownEmpty() const;
    void showMessage();
    void addList();

    Ranking m_ranking;
    RZNormalScene* m_screen = nullptr;  // that it stands on
    Heard m_heard;
    size_t m_tab = 0;
    std::vector<size_t> m_lists;                                    // that of each tab
    std::map<std::string, std::shared_ptr<const Reply>> m_replies;  // by their paths
    std::shared_ptr<const Reply> m_shown;
    int m_own = RankingRow::NONE;
    int m_slidingRows = 0;  // that still slide in
    // Children.
    engine::Node* m_content = nullptr;
    engine::Node* m_tabButtons = nullptr;
    lussetApp::ui::WNVirtualListView* m_view = nullptr;
};
