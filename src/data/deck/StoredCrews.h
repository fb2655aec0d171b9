#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/FieldLists.h"
#include "data/deck/Deck.h"
#include "db/models/AccountCache.h"
#include "framework/core/KorvelCommon.h"

// A crew as the player had it once, under a name.
struct StoredCrew {
    static constexpr int PLACES = 5;

    std::string name;
    // By the player's ids; 0 for an empty place.
    std::vector<uint64_t> members;
    std::vector<uint64_t> supporters;
    std::vector<int> places;  // where each member stands; -1 for an empty one
    std::vector<int> forms;   // the chosen one of each; -1 for none
    uint64_t ship = 0;

    // Earlier versions kept the ids here.
    std::vector<int64_t> oldMembers;
    std::vector<int64_t> oldSupporters;
    int64_t oldShip = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.oldMembers, self.places, self.oldShip, self.name, self.oldSupporters,
                   self.forms, self.members, self.supporters, self.ship);
    }

    bool holds(uint64_t userCharacterId) const;
    // Nothing without its captain. A supporter who is gone is left out.
    std::optional<Deck> createDeck() const;
};

// The crews that the player has stored. They exist on this device only.
class StoredCrews final : AccountCache {
public:
    static constexpr size_t MOST = KorvelCommon::m_max_deck_log_num;
    static constexpr size_t NAME_LENGTH = KorvelCommon::m_log_save_name_length;

    static StoredCrews& getInstance();

    // The newest one last.
    const std::vector<StoredCrew>& all();
    bool isFull() { return all().size() >= MOST; }
    // Whether one of them holds somebody who is about to go.
    bool holdAnyOf(const std::vector<uint64_t>& userCharacterIds);

    // These answer false, and change nothing, when the device can't keep it.
    bool add(const Deck& crew);
    bool rename(size_t index, const std::string& name);
    bool remove(size_t index);
    // Those with members whom the player has no longer, if that is known for certain.
    void removeIncomplete();

private:
    void empty() override { m_crews.reset(); }
    bool keep(std::vector<StoredCrew> crews);

    // Nothing until somebody asks for them.
    std::optional<std::vector<StoredCrew>> m_crews;
};
