/*
 * Declares a page that its owner creates through create with a Content and a set of Events, and
 * afterwards steers with showLongBoard alone. The page reports taps back through the events
 * instead of acting on them. It is also the listener of its own list, which calls the three
 * overrides with indexes into m_entries.
 */
#pragma once

#include <functional>
#include <map>

#include "data/social/FriendData.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/master/home/MstFellowRankScoreModel.h"
#include "db/models/user/FellowRank.h"
#include "framework/ui/list/WNVirtualListView.h"

namespace rzlayout {
class Layout;
}

// One ranking among friends: its players under a short board, or a long board that tells all about
// it.
class FriendRankingPage : public engine::Node,
                          public lussetApp::ui::WNVirtualListViewEventListener {
public:
    using Players = std::map<int64_t, FriendData>;
    // Read while the page is built, except for players: the page keeps a pointer to that map,
    // which must outlive it and keep its entries.
    struct Content {
        MstFellowRankModel ranking;
        // The player is one of them.
        const Players& players;
        int64_t ownId = 0;
        size_t number = 0;  // from 0
        size_t count = 0;
    };
    // Set all four: they are called without a check, and an empty std::function throws when
    // called.
    struct Events {
        std::function<void(int direction)> turned;
        std::function<void()> boardTapped;
        std::function<void(int questId)> questTapped;
        std::function<void(const FriendData& player)> playerHeld;
    };

    static FriendRankingPage* create(const Content& content, Events events);
    bool init(const Content& content, Events events);
    using Node::init;

    // Needs both boards, so it can't be called before init.
    void showLongBoard(bool isLong);

    // The best of the scores to reach that a player has got to; null without one.
    static const MstFellowRankScoreModel* findReached(
        int64_t score, bool isAscending, const std::vector<MstFellowRankScoreModel>& steps);

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNVirtualListView* view,
                         lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    struct BoardLook;
    static const BoardLook kShort;
    static const BoardLook kLong;

    engine::Node* createBoard(const Content& content, const BoardLook& look);
    void addList();
    void addLongBoard(const Content& content);
    void addStanding(engine::Node* board, const Content& content);
    void addConditions(engine::Node* board);
    engine::Node* createRank(const FellowRank& entry) const;

    MstFellowRankModel m_ranking;
    // findReached returns pointers into this vector; don't change it while one is in use.
    std::vector<MstFellowRankScoreModel> m_steps;
    // Its order is that of the rows: row i shows m_entries[i].
    std::vector<FellowRank> m_entries;
    const Players* m_players = nullptr;  // the screen's
    int64_t m_ownId = 0;
    Events m_events;
    // Children.
    engine::Node* m_shortBoard = nullptr;
    engine::Node* m_longBoard = nullptr;
};
