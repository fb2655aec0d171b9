#pragma once

#include <array>
#include <optional>
#include <set>
#include <unordered_map>
#include <vector>

#include "data/deck/ArenaDeck.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The player's crews for the arena, of all kinds. The server has them, too: a save whose end is
// unknown stays open, and then they are fetched before anybody fights with them or changes them.
// What the server hasn't taken yet stays as it is here, and goes with the next save.
class ArenaDecks final : AccountCache {
public:
    static constexpr size_t DECKS_OF_PARTY = 3;

    static ArenaDecks& getInstance();

    // From the database, without what nobody has tried to save. Fails, and leaves all as it is,
    // when they can't be read.
    void load();
    // The next start finds what wasn't sent yet, and the next save sends it.
    void keepUnsaved();

    size_t getCount(ArenaKind kind) const { return m_decks[index(kind)].size(); }
    const ArenaDeck& get(ArenaKind kind, size_t number) const;
    // The next save of this kind sends what was set.
    void set(ArenaKind kind, size_t number, const ArenaDeck& deck);
    // For the grand party it is a party: its crews are three times that number and the next two.
    size_t getActive(ArenaKind kind) const { return m_active[index(kind)]; }
    const ArenaDeck& getActiveDeck(ArenaKind kind) const { return get(kind, getActive(kind)); }
    void setActive(ArenaKind kind, size_t number);
    // For a choice that the server has already.
    void takeActive(ArenaKind kind, size_t number);
    // Null while none of its three crews has one.
    const DeckCharacter& getLeader(size_t party) const;
    // Whether the next save of this kind sends it.
    bool hasChanged(ArenaKind kind, size_t number) const {
        return m_changed[index(kind)].contains(number);
    }
    // As the server and the tables number all crews together, from 1 on.
    static int getPosition(ArenaKind kind, size_t number);

    // Asks nothing while all is saved. What couldn't be saved stays as it is here.
    void save(ArenaKind kind, RZHttpAgent& agent, AsyncCallback done);
    // For crews that make themselves up at the first visit of the event: proper ones, whose refusal
    // is told to nobody but the caller, then the least ones. What the server doesn't take is
    // forgotten.
    enum class FirstCrews { Proper, Least };
    void saveFirstCrews(FirstCrews crews, RZHttpAgent& agent, AsyncCallback done);
    // The crew with which the player attacks from now on.
    void chooseAttackDeck(size_t number, RZHttpAgent& agent, AsyncCallback done);

    // All crews, or only those at some positions. As a part of a batch it leaves loading to the
    // caller, since the characters may still be on their way.
    void fetch(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    void fetch(const std::vector<int>& positions, RZHttpAgent& agent, AsyncCallback done);
    // For whoever comes from outside to where crews are changed or fight.
    void fetchIfUnknown(RZHttpAgent& agent, AsyncCallback done);
    bool isUnknown() const;
    // The first before a request that changes crews at the server, the second after its success: in
    // between they are unknown.
    void beginChange();
    void fetchChanged(const std::vector<int>& positions, RZHttpAgent& agent, AsyncCallback done);

    // After an owned character has changed, as in other crews.
    void updateCharacter(uint64_t userCharacterId, const std::vector<int>& evolvedChildIds);
    // Adds each character once for every crew.
    void countCharacters(std::unordered_map<uint64_t, int>& counts) const;

private:
    static constexpr size_t KINDS = 4;
    static constexpr size_t index(ArenaKind kind) { return static_cast<size_t>(kind); }

    ArenaDecks() { empty(); }
    void empty() override;
    void read(const std::set<int>& positions);
    void commit();
    void markActive(ArenaKind kind);
    void endChange();
    void send(ArenaKind kind, ServerCall call, std::optional<FirstCrews> first, RZHttpAgent& agent,
              AsyncCallback done);
    std::string json(ArenaKind kind, size_t number) const;
    // The members' ids as they are stored and told to the server.
    struct StoredDeck;
    StoredDeck toStore(ArenaKind kind, size_t number) const;
    ASYNC_RESULT take(const JsonTree& reply, bool isComplete);

    std::array<std::vector<ArenaDeck>, KINDS> m_decks;
    std::array<size_t, KINDS> m_active{};
    std::array<std::set<size_t>, KINDS> m_changed;
    bool m_wasUnknown = false;
};

inline ArenaDecks& arenaDecks() {
    return ArenaDecks::getInstance();
}
