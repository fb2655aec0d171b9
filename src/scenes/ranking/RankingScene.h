#pragma once

#include <map>
#include <memory>

#include "framework/json/JsonTree.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "scenes/ranking/Ranking.h"
#include "ui/scene/RZNormalScene.h"

// Any ranking. Its lists are asked for once and stay with the screen; an empty one is asked for
// again.
class RankingScene : public RZNormalScene, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    explicit RankingScene(Ranking ranking);

    void initAppearance() override;
    void backButtonPressed() override;

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;

private:
    struct Reply {
        std::vector<JsonTree> pages;
        std::vector<yajl_val> entries;
    };

    void addFrame();
    void addTabs();
    void choose(size_t tab);
    void toggle();

    const Ranking::Tab& getTab() const { return m_ranking.tabs[m_tab]; }
    const Ranking::List& getList() const { return getTab().lists[m_lists[m_tab]]; }
    void open();
    void ask();
    void show();
    void showMessage();
    void addList();
    void leaveFor(const std::function<RZSceneBase*()>& create);

    const Ranking m_ranking;
    size_t m_tab;
    std::vector<size_t> m_lists;  // that of each tab
    std::map<std::string, std::shared_ptr<const Reply>> m_replies;  // by their paths
    std::shared_ptr<const Reply> m_shown;
    int m_own = RankingRow::NONE;
    int m_slidingRows = 0;  // that are still to come in
    // Children.
    engine::Node* m_content = nullptr;
    engine::Node* m_tabButtons = nullptr;
    engine::Node* m_caption = nullptr;
    lussetApp::ui::WNVirtualListView* m_view = nullptr;
};
