/*
 * Keeps the player's stored crews as one packed record and turns them back into decks. The first
 * all() reads the record, brings every crew into full shape and holds the list in m_crews. Each
 * change is made on a copy of that list, and keep() lets the copy take its place only after it has
 * been saved, so a failed save leaves the list as it was.
 */
#include "data/deck/StoredCrews.h"

#include <algorithm>
#include <set>

#include "data/Packing.h"
#include "data/deck/DeckCharacters.h"
#include "data/ship/ShipDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "text/deck_edit_log.h"

namespace {

struct StoredList {
    std::vector<StoredCrew> crews;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.crews);
    }
};

// Moves an old id to where the new list has none, and sets the old one to 0. From ids 0, 7 and old
// ids 5, 9 come ids 5, 7 and old ids 0, 9: a new id is not overwritten.
template <class Id>
void takeOld(std::vector<uint64_t>& ids, std::vector<Id>& old) {
    for (size_t place = 0; place < std::min(ids.size(), old.size()); ++place) {
        if (ids[place] == 0 && old[place] > 0) {
            ids[place] = static_cast<uint64_t>(std::exchange(old[place], 0));
        }
    }
}

// Whatever the lists had, there are as many places as in a crew.
void makeWhole(StoredCrew& crew) {
    // The new lists get their full length first, as takeOld() goes only as far as the shorter
    // list. The code below uses one index for all four of them without a check, so they must stay
    // equally long.
    crew.members.resize(StoredCrew::PLACES);
    crew.supporters.resize(StoredCrew::PLACES);
    crew.places.resize(StoredCrew::PLACES, -1);
    crew.forms.resize(StoredCrew::PLACES, -1);
    takeOld(crew.members, crew.oldMembers);
    takeOld(crew.supporters, crew.oldSupporters);
    crew.oldMembers.resize(StoredCrew::PLACES);
    crew.oldSupporters.resize(StoredCrew::PLACES);
    if (crew.ship == 0 && crew.oldShip > 0) {
        crew.ship = static_cast<uint64_t>(std::exchange(crew.oldShip, 0));
    }
}

// Empty when the table can't be trusted: then nobody is known to be gone.
std::set<uint64_t> findOwnedIds() {
    if (!UserCharacterModel::isClean()) {
        return {};
    }
    const auto ids = findRows<UserCharacterModel>().all(&UserCharacterModel::serverId);
    return {ids.begin(), ids.end()};
}

}  // namespace

// ---- one of them --------------------------------------------------------------------------------

bool StoredCrew::holds(uint64_t userCharacterId) const {
    // An id of 0 would match the empty places, so callers have to rule it out first.
    return std::ranges::count(members, userCharacterId) ||
           std::ranges::count(supporters, userCharacterId);
}

std::optional<Deck> StoredCrew::createDeck() const {
    Deck deck;
    DeckCharacters characters;
    for (size_t entry = 0; entry < members.size(); ++entry) {
        // An entry's index is not its slot: entry 0 with place 3 goes to slot 3. Without a member
        // or a valid place the entry is skipped, and its supporter with it.
        if (members[entry] && places[entry] >= 0 && places[entry] < PLACES) {
            deck.setSlot(places[entry], {characters.seat(members[entry], forms[entry]),
                                         characters.seat(supporters[entry], -1)});
        }
    }
    // A ship that the manager doesn't know is replaced by the Brightsail, so the deck can still be
    // used.
    deck.shipUniqueId =
        ShipDataManager::getShipId(ship) ? ship : ShipDataManager::getBrightsailUniqueId();
    return deck.isCaptainExist() ? std::optional(deck) : std::nullopt;
}

// ---- all ----------------------------------------------------------------------------------------

StoredCrews& StoredCrews::getInstance() {
    static StoredCrews crews;
    return crews;
}

// The reference points into m_crews and is good only until the next successful change or empty();
// the changing methods therefore work on copies.
const std::vector<StoredCrew>& StoredCrews::all() {
    if (!m_crews) {
        const RecoverModel record = RecoverModel::load(RecoverModel::DECK_LOGS);
        // When the record can't be unpacked, the list starts out empty.
        m_crews = unpack<StoredList>(record.data).value_or(StoredList()).crews;
        std::ranges::for_each(*m_crews, makeWhole);
    }
    return *m_crews;
}

static bool store(const std::vector<StoredCrew>& crews) {
    RecoverModel record{RecoverModel::DECK_LOGS};
    record.data = pack(StoredList{crews});
    record.version = KorvelCommon::m_application_version;
    return record.save(true);
}

bool StoredCrews::keep(std::vector<StoredCrew> crews) {
    if (!store(crews)) {
        store(all());  // or what the player hears has failed is written later
        return false;
    }
    m_crews = std::move(crews);
    return true;
}

bool StoredCrews::add(const Deck& crew) {
    if (isFull()) {
        return false;
    }
    std::vector<StoredCrew> crews = all();
    StoredCrew stored;
    makeWhole(stored);
    for (int slot = 0; slot < StoredCrew::PLACES; ++slot) {
        // Free slots keep the 0 and -1 from makeWhole(), even if a supporter stands there.
        if (const auto& [member, supporter] = crew.getSlot(slot); member.isTaken()) {
            stored.members[slot] = member.getId();
            stored.supporters[slot] = supporter.getId();
            stored.places[slot] = slot;
            stored.forms[slot] = member.getForm();
        }
    }
    stored.ship = crew.shipUniqueId;
    // With three crews stored the new one gets number 4. After a removal a number can come up
    // again, so a crew is told by its index and not by its name.
    stored.name = formatText(rzresource::deck_edit_log::DECK_MEMO_STR_LOG_DEFAULT_NAME.get(),
                             static_cast<int>(crews.size()) + 1);
    crews.push_back(std::move(stored));
    return keep(std::move(crews));
}

bool StoredCrews::rename(size_t index, const std::string& name) {
    std::vector<StoredCrew> crews = all();
    if (index >= crews.size()) {
        return false;
    }
    crews[index].name = name;
    return keep(std::move(crews));
}

bool StoredCrews::remove(size_t index) {
    std::vector<StoredCrew> crews = all();
    if (index >= crews.size()) {
        return false;
    }
    // The crews behind it move up by one, so indexes taken before no longer fit.
    crews.erase(crews.begin() + static_cast<std::ptrdiff_t>(index));
    return keep(std::move(crews));
}

void StoredCrews::removeIncomplete() {
    // Without stored crews the characters aren't looked up at all. An empty set removes nothing,
    // as otherwise every crew would seem to have lost its members.
    const std::set<uint64_t> owned = all().empty() ? std::set<uint64_t>() : findOwnedIds();
    if (owned.empty()) {
        return;
    }
    // An id of 0 is an empty place and not somebody who has gone.
    const auto isGone = [&owned](uint64_t id) { return id && !owned.contains(id); };
    std::vector<StoredCrew> crews = all();
    // One missing member or supporter is enough for the whole crew to go. The record is written
    // only if a crew was really removed.
    if (std::erase_if(crews, [&isGone](const StoredCrew& crew) {
            return std::ranges::any_of(crew.members, isGone) ||
                   std::ranges::any_of(crew.supporters, isGone);
        }) > 0) {
        keep(std::move(crews));
    }
}

bool StoredCrews::holdAnyOf(const std::vector<uint64_t>& userCharacterIds) {
    return std::ranges::any_of(userCharacterIds, [this](uint64_t id) {
        return id &&
               std::ranges::any_of(all(), [id](const StoredCrew& crew) { return crew.holds(id); });
    });
}
