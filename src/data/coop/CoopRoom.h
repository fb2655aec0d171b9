#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/deck/PartnerDeck.h"

class CharacterDataDetail;

// One of the two players who meet in a room before a battle for two.
struct CoopPlayer {
    int64_t userId = 0;
    std::string nickname;
    int level = 0;
    std::string bounty;
    // Null until the server has told of him.
    std::shared_ptr<const CharacterDataDetail> leader;

    // Nothing for anything but an object.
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

// The room that the player is in. News of it comes by the realtime database and from the server, in
// any order: what is older than the last is passed over.
class CoopRoom {
public:
    struct Side {
        std::optional<CoopPlayer> player;
        bool isReady = false;
        // Of the crew that he has chosen.
        int deckPosition = 0;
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
    const Side& partner() const { return m_sides[1 - m_own]; }

    // The room's value in the realtime database.
    void follow(yajl_val state);
    // The server's answer about the partner.
    void followStatus(yajl_val reply);
    // The last news have brought another guest, whose crews aren't known yet.
    bool isGuestNew() const { return m_isGuestNew; }

    void setPartnerDecks(std::vector<PartnerDeck> decks) { m_partnerDecks = std::move(decks); }
    // The one that he has chosen, or null.
    const PartnerDeck* partnerDeck() const;

private:
    enum : size_t { HOST, GUEST };

    bool isNews(int64_t updatedAt);
    void seatGuest(std::optional<CoopPlayer> guest);

    CoopRoomEntry m_entry;
    std::string m_realtimeDatabaseUrl;
    int m_publishScope = 0;
    std::string m_passcode;
    size_t m_own;
    std::array<Side, 2> m_sides;
    int64_t m_updatedAt = 0;
    bool m_isGuestNew = false;
    std::vector<PartnerDeck> m_partnerDecks;
};
