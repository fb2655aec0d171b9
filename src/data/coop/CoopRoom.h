#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/deck/PartnerDeck.h"

class CharacterDataDetail;

// The server's numbers of the crews for two.
constexpr int FIRST_COOP_POSITION = 60;
constexpr int LAST_COOP_POSITION = 67;
constexpr bool isCoopPosition(int64_t position) {
    return position >= FIRST_COOP_POSITION && position <= LAST_COOP_POSITION;
}

// One of the two players who meet in a room before a battle for two.
struct CoopPlayer {
    int64_t userId = 0;
    std::string nickname;
    int level = 0;
    std::string bounty;
    // Null until the server has told of him.
    std::shared_ptr<const CharacterDataDetail> leader;

    // Nothing for anybody without an id.
    static std::optional<CoopPlayer> read(yajl_val object);
};

// A room as lists show it. What its codes mean only the server knows.
struct CoopRoomEntry {
    uint64_t id = 0;
    int64_t questId = 0;
    std::vector<int> purposes;
    int64_t createdAt = 0;
    std::optional<CoopPlayer> host;
    bool isHostFellow = false;
    bool isHostAllianceMember = false;
    int64_t hostMaxQuestId = 0;

    static CoopRoomEntry read(yajl_val room);
};

// The room that the player is in: both places, as told last. Its value in the realtime database
// tells of both, the server only of the partner; each may be late, so each has its own time.
class CoopRoom {
public:
    struct Side {
        std::optional<CoopPlayer> player;
        bool isReady = false;
        // Of the crew that he has chosen; 0 for none.
        int deckPosition = 0;

        int64_t userId() const { return player ? player->userId : 0; }
    };

    // From the server's answer to who has opened it, or come in.
    CoopRoom(yajl_val reply, bool isHost);

    const CoopRoomEntry& entry() const { return m_entry; }
    const std::string& realtimeDatabaseUrl() const { return m_realtimeDatabaseUrl; }
    int publishScope() const { return m_publishScope; }
    // Lets others in directly.
    const std::string& passcode() const { return m_passcode; }

    bool isHost() const { return m_own == HOST; }
    // What the player himself does is written there at once; no news changes it.
    Side& own() { return m_sides[m_own]; }
    const Side& own() const { return m_sides[m_own]; }
    const Side& partner() const { return m_sides[1 - m_own]; }

    // The room's value in the realtime database. False when it says nothing of this room.
    bool follow(yajl_val state, int64_t player);
    // The server's answer about the partner. One that a state has overtaken may be older than that;
    // else it is the newest word, even if a phone has written a later time.
    void followStatus(yajl_val reply, bool isOvertaken = false);

    // By the last value the player's place is empty, or somebody else's.
    bool isOut() const { return m_isOut; }
    // By the last value the server has taken him as ready.
    bool isShownReady() const { return m_isShownReady; }

    void setPartnerDecks(std::vector<PartnerDeck> decks);
    // Whether the crews are those of whoever is the partner now.
    bool hasPartnerDecks() const { return m_decksOf > 0 && m_decksOf == partner().userId(); }
    // The one that he has chosen, or null.
    const PartnerDeck* partnerDeck() const;

private:
    enum : size_t { HOST, GUEST };

    static Side readSide(yajl_val state, size_t side);
    void seatPartner(std::optional<CoopPlayer> player, bool isReady);

    CoopRoomEntry m_entry;
    std::string m_realtimeDatabaseUrl;
    int m_publishScope = 0;
    std::string m_passcode;
    size_t m_own;
    std::array<Side, 2> m_sides;
    int64_t m_newsTime = 0;   // of the last news of the partner
    int64_t m_stateTime = 0;  // of the last value
    bool m_isOut = false;
    bool m_isShownReady = false;
    int64_t m_decksOf = 0;
    std::vector<PartnerDeck> m_partnerDecks;
};

// The crews in a list of the server's.
std::vector<PartnerDeck> readPartnerDecks(yajl_val reply, const char* member);
