#pragma once

#include "data/SlicedWork.h"
#include "data/deck/DeckManager.h"
#include "data/social/FriendData.h"
#include "db/models/user/AdventurerModel.h"
#include "db/models/user/FriendModel.h"

// Who can come along into a quest: friends who have played lately, a few others, and the captains
// of the player's own crews. Reading them takes several frames.
class HelperList {
public:
    struct Wanted {
        DECK_TYPE deckType = DECK_TYPE_NORMAL;
        // For the board game and the raid, where friends put up helpers for each of their crews.
        int position = 0;
        int adventurers = 3;
        // How much longer than usual friends stay.
        double timeFactor = 1;
    };
    explicit HelperList(const Wanted& wanted) : m_wanted(wanted) {}

    // Calls back when they are there; not if the list goes first.
    void load(const FastDelegate0& done) { m_work.wait(done); }
    std::vector<FriendData>& getPlayers() { return m_players; }

private:
    void begin();
    bool readNext();
    void addFriend(const FriendModel& row);
    bool addAdventurer(const AdventurerModel& row);
    void addOwnCaptains();
    int64_t durationFor(int level) const;

    const Wanted m_wanted;
    std::vector<FriendData> m_players;

    // ---- while it reads ----
    std::vector<FriendModel> m_friends;
    std::vector<AdventurerModel> m_adventurers;
    size_t m_next = 0;
    int m_adventurersLeft = 0;
    bool m_hasBegun = false;
    SlicedWork m_work{[this] { return readNext(); }};
};
