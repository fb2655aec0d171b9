#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/deck/Deck.h"
#include "db/models/AccountCache.h"
#include "db/models/user/UserDeckModel.h"
#include "net/http/ServerCall.h"

class DeckCharacters;

enum DECK_TYPE {
    DECK_TYPE_NORMAL = 0,
    DECK_TYPE_MAP_GAME = 1,
    DECK_TYPE_VINCLA = 2,
    DECK_TYPE_MULTI_QUEST_EVENT = 3,
};

// What the server adds to the number of a crew of this kind, which counts from 1.
constexpr int getDeckOffset(DECK_TYPE type) {
    return type == DECK_TYPE_MAP_GAME            ? 19
           : type == DECK_TYPE_VINCLA            ? 39
           : type == DECK_TYPE_MULTI_QUEST_EVENT ? 59
                                                 : 0;
}

// The player's crews of one kind. They are changed here and count only once the server has them.
// While a trial quest lends crews, those stand in for them.
class DeckManager final : AccountCache {
public:
    static DeckManager& getInstance(DECK_TYPE type = DECK_TYPE_NORMAL);
    static const std::vector<DeckManager*>& all();

    DECK_TYPE getType() const { return m_type; }

    // From the database; a new player gets crews with one character each. What wasn't saved yet is
    // forgotten. Fails, and leaves all as it is, when they can't be read.
    void loadDecks();
    // After characters have come anew: the members are those of now, and who is gone leaves.
    void renewMembers();

    size_t getDeckCount() const {
        return m_trialDecks.empty() ? m_decks.size() : m_trialDecks.size();
    }
    const Deck& getDeck(size_t index) const;
    size_t getActiveDeckNo() const {
        return m_trialDecks.empty() ? m_activeDeckNo : m_activeTrialDeckNo;
    }
    const Deck& getActiveDeck() const { return getDeck(getActiveDeckNo()); }
    // The neighbours, around the ends.
    size_t getRightDeckNumber(size_t index) const;
    size_t getLeftDeckNumber(size_t index) const;

    // The next save sends what was set.
    void setDeck(size_t index, const Deck& deck);
    // While crews are lent it only chooses which of those fights.
    void setActiveDeckNo(size_t index);
    // Whether the server has other crews. Which one is in use it learns by the next quest, too.
    bool hasUnsavedDecks() const { return m_trialDecks.empty() && !m_changedDecks.empty(); }
    bool isUnsaved(size_t index) const {
        return m_trialDecks.empty() && m_changedDecks.contains(index);
    }
    // The same for a crew that goes to fight at once: the server learns of it there.
    void saveActiveDeckNo(size_t index);
    // The next start finds what the server may not have yet, and sends it.
    void keepUnsaved();
    // Sends nothing when nothing has changed, nor while crews are lent.
    void saveDecks(RZHttpAgent& agent, AsyncCallback done);
    // Puts the first ship into all crews, for the dockyard's tutorial.
    void saveDecks_ForceShipChange(RZHttpAgent& agent, AsyncCallback done);

    void setTrialDecks(std::vector<TrialDeck> decks);
    void clearTrialDeck() { setTrialDecks({}); }
    // Null when none is lent.
    const TrialDeck* getTrialDeckData() const;

    // After an owned character has changed. A versus character that has evolved goes on in the form
    // that is still there, by what its forms have become.
    void updateDecksCharacter(uint64_t userCharacterId, const std::vector<int>& evolvedChildIds);
    // Puts the hero of the co-op tutorial into all crews. False without a captain for them.
    bool setMultiQuestDeckCaptainsAndShip(uint64_t userCharacterId);

    // The captain of the crew in use, also before the crews are loaded: 0 and -1 for none.
    uint64_t getActiveDeckLeaderCharcterUniqueId() const;
    int getActiveDeckLeaderCharacterId() const;

    // Adds each character of the player's own crews once for every crew.
    void countCharacters(std::unordered_map<uint64_t, int>& counts) const;

private:
    explicit DeckManager(DECK_TYPE type) : m_type(type) {}
    void empty() override;
    int getStoredActiveDeckNo() const;
    void readDecks(const std::vector<korveldb::UserDeck>& rows,
                   const std::vector<korveldb::UserDeckShip>& ships);
    // Puts the player's characters into a slot, as they are now.
    void seat(size_t index, int slot, const UserDeckModel::Slot& ids, DeckCharacters& characters);
    // All are sent with the next save.
    void markAll();
    void markCrewInUse();
    void commitDecks();
    void send(RZHttpAgent& agent, const std::set<size_t> decks, uint64_t forcedShip,
              AsyncCallback done);
    std::string deckJson(size_t index, uint64_t ship) const;
    // The ids that are stored for a slot and told to the server.
    UserDeckModel::Slot idsAt(size_t index, int slot) const;

    const DECK_TYPE m_type;
    std::vector<Deck> m_decks;
    std::vector<TrialDeck> m_trialDecks;
    size_t m_activeDeckNo = 0;
    size_t m_activeTrialDeckNo = 0;
    std::set<size_t> m_changedDecks;
    std::set<size_t> m_decksOnTheWay;  // to the server, which may not take them
};
