/*
 * Keeps the crews of one kind in memory, in the phone's database and on the server. loadDecks()
 * fills them from rows or with a default crew; setDeck() and setActiveDeckNo() alter memory;
 * saveDecks() stores first and sends afterwards. Crews the server has yet to hear of wait in
 * m_changedDecks, move to m_decksOnTheWay during a request and return after a failure. Trial crews
 * cover the player's own while there are any. Crews count from 0 in memory, but from 1 in rows and
 * in the columns for the crew in use.
 */
#include "data/deck/DeckManager.h"

#include <random>

#include "data/WholeReading.h"
#include "data/character/CharacterGroups.h"
#include "data/deck/DeckCharacters.h"
#include "data/deck/DeckedCharacters.h"
#include "data/ship/ShipDataManager.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserDeckModel.h"
#include "db/models/user/UserModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

using korveldb::KorvelDatabase;
using korveldb::UserDeck;
using korveldb::UserDeckShip;
using namespace rizud::alt_json;

namespace {

constexpr size_t kDecks = KorvelCommon::m_max_deck_num;

// The number of the crew in use stands in a column of its own for each kind, counted from 1.
constexpr struct {
    int (*get)();
    void (*set)(int);
} kActiveDeckNos[] = {
    {UserModel::getActiveDeckNo, UserModel::setActiveDeckNo},
    {UserModel::getActiveMapGameDeckNo, UserModel::setActiveMapGameDeckNo},
    {UserModel::getActiveVinclaDeckNo, UserModel::setActiveVinclaDeckNo},
    {UserModel::getActiveMultiQuestDeckNo, UserModel::setActiveMultiQuestDeckNo},
};

// A full disk didn't take what went to the server, which may have other crews than the phone then.
constexpr StoredValues<bool> kAreUnnoted("unnoted_crews_");

DECK_FORMAT formatOf(DECK_TYPE type) {
    return type == DECK_TYPE_MULTI_QUEST_EVENT ? DECK_FORMAT_MULTI_QUEST : DECK_FORMAT_NORMAL;
}

// For co-op the second captain is looked for first, since he needs a co-op skill; the captain is
// then somebody who doesn't count as the same character. Without such a leader the crew has no
// members at all, and loadDecks() takes it for no default.
Deck defaultDeck(DECK_TYPE type) {
    Deck deck(formatOf(type));
    deck.shipUniqueId = ShipDataManager::getBrightsailUniqueId();
    if (type != DECK_TYPE_MULTI_QUEST_EVENT) {
        deck.setCharacterData(Deck::CAPTAIN, findFirstFighter());
    } else if (const DeckCharacter leader =
                   findFirstFighter(korveldb::UserCharacter::CoopSkillLevel > 0)) {
        const auto isOther = [&leader](const CharacterDataLite& character) {
            return character.userCharacterId != leader->userCharacterId &&
                   !CharacterGroups::isIdentical(character, *leader);
        };
        deck.setCharacterData(Deck::CAPTAIN, findFirstFighter({}, isOther));
        deck.setMultiBattleLeaderCharacterData(leader);
    }
    return deck;
}

// The member is always written, as null when there is nothing to tell, instead of being left out.
JsonMember idOrNull(const char* name, uint64_t id, bool isThere) {
    return isThere ? JsonMember(name, id) : JsonMember::json(name, "null");
}

// Whoever a quest has lent stays with it.
Deck withoutLent(Deck deck) {
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        // The supporter goes first: once the main character is out, a supporter reads as not there
        // and a lent one would stay unnoticed. Lent characters are known by their id of 0. Both
        // are held as copies, so emptying a place doesn't take them away during the check.
        const DeckCharacter support = deck.getSupportCharacterData(slot);
        if (support && support->userCharacterId == 0) {
            deck.setSupportCharacterData(slot, nullptr);
        }
        const DeckCharacter main = deck.getCharacterData(slot);
        if (main && main->userCharacterId == 0) {
            deck.setCharacterData(slot, nullptr);
        }
    }
    return deck;
}

std::string slotJson(const DeckCharacter& main, const UserDeckModel::Slot& ids) {
    // A versus form is named by its own characterId, another character with several members by the
    // index of the chosen one. Someone who can't be built has neither, but his id is still sent,
    // so the server doesn't take his place for empty.
    const bool isForm = main && main->isVersusForm();
    const bool hasMember = main && main->hasChildCharacters && !isForm && main->childIndex >= 0;
    return jsonObject({
        idOrNull("user_character_id", ids.uniqueId, main || ids.uniqueId),
        idOrNull("versus_child_character_id", isForm ? main->characterId : 0, isForm),
        idOrNull("default_multiple_child_character_index", hasMember ? main->childIndex : 0,
                 hasMember),
        idOrNull("support_user_character_id", ids.uniqueSupportId, ids.uniqueSupportId != 0),
    });
}

}  // namespace

DeckManager& DeckManager::getInstance(DECK_TYPE type) {
    return *all()[type];
}

const std::vector<DeckManager*>& DeckManager::all() {
    static DeckManager normal(DECK_TYPE_NORMAL);
    static DeckManager mapGame(DECK_TYPE_MAP_GAME);
    static DeckManager vincla(DECK_TYPE_VINCLA);
    static DeckManager multiQuest(DECK_TYPE_MULTI_QUEST_EVENT);
    // getInstance() uses the kind as an index here, so the order of the managers matters.
    static const std::vector<DeckManager*> managers{&normal, &mapGame, &vincla, &multiQuest};
    return managers;
}

void DeckManager::empty() {
    m_decks.clear();
    m_trialDecks.clear();
    m_activeDeckNo = m_activeTrialDeckNo = 0;
    m_changedDecks.clear();
    m_decksOnTheWay.clear();
    DeckedCharacters::update();
}

int DeckManager::getStoredActiveDeckNo() const {
    // The column counts from 1: a stored 3 gives 2, and an unset 0 is held at 0 instead of
    // becoming -1.
    return std::max(kActiveDeckNos[m_type].get() - 1, 0);
}

void DeckManager::loadDecks() {
    if (m_type == DECK_TYPE_NORMAL) {
        UserDeckModel::adoptOldRows();
    }
    const auto rows = litesql::select<UserDeck>(UserDeck::DeckType == int{m_type}).all();
    const auto ships = litesql::select<UserDeckShip>(UserDeckShip::DeckType == int{m_type}).all();
    WholeReading reading(m_decks, m_activeDeckNo, m_changedDecks);
    // A stored number beyond the last crew falls back to the last one.
    m_activeDeckNo = std::min<size_t>(getStoredActiveDeckNo(), kDecks - 1);
    m_decks.assign(kDecks, Deck(formatOf(m_type)));
    if (!rows.empty() || !ships.empty()) {
        readDecks(rows, ships);
        if (kAreUnnoted(m_type)) {
            // A store failed earlier, so the rows may be older than what was sent. Each crew goes
            // to the server again to make both sides agree.
            markAll();
        }
    } else if (const Deck first = defaultDeck(m_type); first.isCaptainExist()) {
        m_decks.assign(kDecks, first);
        markAll();
        keepNote([this] { commitDecks(); });
    }
    reading.complete();
    DeckedCharacters::update();
}

void DeckManager::markAll() {
    for (size_t index = 0; index < m_decks.size(); ++index) {
        m_changedDecks.insert(index);
    }
}

void DeckManager::renewMembers() {
    WholeReading reading(m_decks, m_changedDecks);
    // A new object is needed to build the members from the present data; it is shared by the whole
    // pass so that nobody is built twice.
    DeckCharacters characters;
    for (size_t index = 0; index < m_decks.size(); ++index) {
        for (int slot = 0; slot < m_decks[index].getSlotCount(); ++slot) {
            // A slot without an owned main character is skipped, as there is no id to build
            // anybody from.
            if (const UserDeckModel::Slot ids = idsAt(index, slot); ids.uniqueId) {
                seat(index, slot, ids, characters);
            }
        }
    }
    reading.complete();
    DeckedCharacters::update();
}

void DeckManager::seat(size_t index, int slot, const UserDeckModel::Slot& ids,
                       DeckCharacters& characters) {
    // Supporters have no chosen form, hence -1.
    m_decks[index].setSlot(slot, {characters.seat(ids.uniqueId, ids.childIndex),
                                  characters.seat(ids.uniqueSupportId, -1)});
    // When somebody was taken out because he is gone, the server has to hear of it.
    const UserDeckModel::Slot now = idsAt(index, slot);
    if (now.uniqueId != ids.uniqueId || now.uniqueSupportId != ids.uniqueSupportId) {
        m_changedDecks.insert(index);
    }
}

void DeckManager::readDecks(const std::vector<UserDeck>& rows,
                            const std::vector<UserDeckShip>& ships) {
    std::set<size_t> known;
    const auto deckOf = [&](int deckNo) -> Deck* {
        // Row number 3 means index 2. A 0 wraps around to the largest number and is refused by the
        // same check as one that is too high.
        const size_t index = static_cast<size_t>(deckNo) - 1;
        if (index >= m_decks.size()) {
            return nullptr;
        }
        // Remembers which crews have a row of either sort; the rest are filled with the default at
        // the end.
        known.insert(index);
        return &m_decks[index];
    };
    DeckCharacters characters;
    for (const UserDeck& row : rows) {
        if (deckOf(row.deckNo)) {
            const size_t index = row.deckNo - 1;
            seat(index, row.seqNo - 1,
                 {row.uniqueId, row.uniqueSupportId, row.selectedChildCharacterIndex}, characters);
            // The mark was stored with the row, so a crew that was unsent when the game ended is
            // sent after the restart.
            if (row.needSync) {
                m_changedDecks.insert(index);
            }
        }
    }
    const uint64_t firstShip = ShipDataManager::getBrightsailUniqueId();
    for (const UserDeckShip& ship : ships) {
        if (Deck* const deck = deckOf(ship.deckNo)) {
            deck->shipUniqueId = ship.uniqueId;
            // A ship without a known ship id is replaced by the first ship, and the server has to
            // hear of it. If the player's first ship isn't known either, the stored one stays.
            if (firstShip && !ShipDataManager::getShipId(ship.uniqueId)) {
                deck->shipUniqueId = firstShip;
                m_changedDecks.insert(ship.deckNo - 1);
            }
        }
    }
    if (known.size() < m_decks.size()) {
        const Deck first = defaultDeck(m_type);
        for (size_t index = 0; index < m_decks.size(); ++index) {
            // A crew with just a ship row counts as known and stays without members. Those filled
            // here aren't marked as changed.
            if (!known.contains(index)) {
                m_decks[index] = first;
            }
        }
    }
}

UserDeckModel::Slot DeckManager::idsAt(size_t index, int slot) const {
    const auto& [main, support] = m_decks[index].getSlot(slot);
    // Uses the ids of the places, not of the built characters, so members who can't be built are
    // stored and sent like the others.
    return {main.getId(), main.isTaken() ? support.getId() : 0, main.getForm()};
}

void DeckManager::commitDecks() {
    // The old rows are deleted and the new ones written in one transaction, so that a failure
    // between the two doesn't cost the player his crews.
    litesql::Transaction transaction(KorvelDatabase::current.get());
    UserDeckModel::deleteAll(m_type);
    for (size_t index = 0; index < m_decks.size(); ++index) {
        const Deck& deck = m_decks[index];
        std::vector<UserDeckModel::Slot> slots;
        for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
            slots.push_back(idsAt(index, slot));
        }
        // Crews on their way count as unsent too: if the game ends before the reply, they are sent
        // again after the next load.
        UserDeckModel::insert(m_type, static_cast<int>(index) + 1, slots, deck.shipUniqueId,
                              m_changedDecks.contains(index) || m_decksOnTheWay.contains(index));
    }
    kActiveDeckNos[m_type].set(static_cast<int>(m_activeDeckNo) + 1);
    transaction.commit();
    // The flag goes only after the commit, since until then the rows are still the old ones.
    if (kAreUnnoted(m_type)) {
        kAreUnnoted.set(m_type, false);
    }
}

const Deck& DeckManager::getDeck(size_t index) const {
    // An index out of range gives this empty crew. It is static because the method returns a
    // reference.
    static const Deck none;
    return index >= getDeckCount() ? none
           : m_trialDecks.empty()  ? m_decks[index]
                                   : m_trialDecks[index].deck;
}

size_t DeckManager::getRightDeckNumber(size_t index) const {
    // At least 1, as the remainder by 0 is undefined when no crews are loaded. With 10 crews, the
    // one to the right of 9 is 0.
    const size_t count = std::max<size_t>(getDeckCount(), 1);
    return (index + 1) % count;
}

size_t DeckManager::getLeftDeckNumber(size_t index) const {
    const size_t count = std::max<size_t>(getDeckCount(), 1);
    // The count is added before 1 is taken off because the index is unsigned: from 0 with 10
    // crews, (0 + 10 - 1) % 10 gives 9.
    return (index + count - 1) % count;
}

void DeckManager::setDeck(size_t index, const Deck& deck) {
    // While crews are lent the index would mean one of those, so nothing is written to the
    // player's own.
    if (m_trialDecks.empty() && index < m_decks.size()) {
        m_decks[index] = withoutLent(deck);
        m_changedDecks.insert(index);
        DeckedCharacters::update();
    }
}

void DeckManager::setActiveDeckNo(size_t index) {
    // Changes memory alone; a number out of range is ignored. The trial crews have an active
    // number of their own, so the player's choice is still there when they are gone.
    if (index < getDeckCount()) {
        (m_trialDecks.empty() ? m_activeDeckNo : m_activeTrialDeckNo) = index;
    }
}

void DeckManager::saveActiveDeckNo(size_t index) {
    if (!m_trialDecks.empty()) {
        return;
    }
    setActiveDeckNo(index);
    kActiveDeckNos[m_type].set(static_cast<int>(m_activeDeckNo) + 1);
}

std::string DeckManager::deckJson(size_t index, uint64_t ship) const {
    const Deck& deck = m_decks[index];
    std::vector<JsonMember> slots;
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        // Slots are named from "1" on, in step with seqNo in the rows.
        slots.push_back(
            JsonMember::json(std::to_string(slot + 1).c_str(),
                             slotJson(deck.getCharacterData(slot), idsAt(index, slot))));
    }
    std::vector<JsonMember> members{JsonMember::json("user_deck_characters", jsonObject(slots)),
                                    JsonMember("user_ship", ship)};
    // Just the crew in use has this member, which is how the server learns of the choice.
    if (index == m_activeDeckNo) {
        members.emplace_back("active", true);
    }
    return jsonObject(members);
}

// The server learns of another crew in use by the crews themselves.
void DeckManager::markCrewInUse() {
    if (m_decks.empty() || !m_trialDecks.empty()) {
        return;
    }
    if (const size_t stored = getStoredActiveDeckNo(); stored != m_activeDeckNo) {
        // Both crews are needed: with 0 stored and 2 in use, crew 2 has to be sent with the
        // "active" member and crew 0 without it.
        m_changedDecks.insert({stored, m_activeDeckNo});
    }
}

void DeckManager::keepUnsaved() {
    // Also while crews are lent, and what is on its way to a server that may not take it.
    const auto isUnsaved = [this] { return !m_changedDecks.empty() || !m_decksOnTheWay.empty(); };
    const auto keep = [this, isUnsaved] {
        // Has to come before the check: a mere change of the crew in use becomes an unsaved change
        // here, and commitDecks() then overwrites the stored number it is compared with.
        markCrewInUse();
        if (isUnsaved()) {
            commitDecks();
        }
    };
    if (!keepNote(keep) && isUnsaved()) {
        // loadDecks() reads this flag and then marks each crew for sending.
        kAreUnnoted.set(m_type, true);
    }
}

void DeckManager::saveDecks(RZHttpAgent& agent, AsyncCallback done) {
    // Stored first: the server may take the crews although no reply comes.
    keepUnsaved();
    if (!hasUnsavedDecks()) {
        // The callback is called here too, before this method returns, so callers needn't tell the
        // cases apart.
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    send(agent, m_changedDecks, 0, std::move(done));
}

void DeckManager::saveDecks_ForceShipChange(RZHttpAgent& agent, AsyncCallback done) {
    std::set<size_t> all;
    for (size_t index = 0; index < m_decks.size(); ++index) {
        all.insert(index);
    }
    // Every crew is sent, changed or not, with the first ship in place of its own. If that ship's
    // id is 0, send() keeps to the ships the crews have.
    send(agent, all, ShipDataManager::getBrightsailUniqueId(), std::move(done));
}

// The set is taken by value on purpose: saveDecks() passes m_changedDecks itself, and the removal
// below would otherwise empty the very set that is being sent.
void DeckManager::send(RZHttpAgent& agent, const std::set<size_t> decks, uint64_t forcedShip,
                       AsyncCallback done) {
    // What changes meanwhile is sent the next time.
    std::erase_if(m_changedDecks, [&decks](size_t index) { return decks.contains(index); });
    m_decksOnTheWay = decks;
    std::vector<std::string> entries;
    for (size_t index = 0; index < m_decks.size(); ++index) {
        // A crew that isn't sent still takes its place as null, since the position in the list
        // tells which one is meant. For 0 and 2 out of three, the list is crew, null, crew.
        entries.push_back(
            decks.contains(index)
                ? deckJson(index, forcedShip ? forcedShip : m_decks[index].shipUniqueId)
                : "null");
    }
    const std::string body = jsonObject({
        {"deck_type", m_type + 1},
        JsonMember::json("decks", jsonArray(entries)),
    });
    const auto read = [this, forcedShip](const JsonTree& reply) {
        if (ServerObject(reply).text("status") != "ok") {
            return ASYNC_RESULT_FAILURE;
        }
        // The crews in memory take the forced ship only when the server has agreed. That happens
        // before the end callback stores them.
        if (forcedShip) {
            for (Deck& deck : m_decks) {
                deck.shipUniqueId = forcedShip;
            }
        }
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [this, decks, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // Has to be cleared before commitDecks(), which would otherwise store the crews just
        // accepted as still unsent. Those changed during the request are in m_changedDecks and
        // keep their mark.
        m_decksOnTheWay.clear();
        // What a full disk didn't take is saved once more the next time.
        if (result != ASYNC_RESULT_SUCCESS || !keepNote([this] { commitDecks(); })) {
            // Added to what was marked meanwhile, not put in its place.
            m_changedDecks.insert(decks.begin(), decks.end());
        }
        done(same, result);
    };
    callServer(
        agent,
        {.path = "/decks/bulk_update", .body = body, .offersRetry = true, .judge = judgeNews}, read,
        end);
}

void DeckManager::setTrialDecks(std::vector<TrialDeck> decks) {
    m_trialDecks = std::move(decks);
    // One of the lent crews is picked at random. The upper bound is included, hence the 1 taken
    // off, and an empty list has to be caught before, because its size less 1 would wrap around.
    m_activeTrialDeckNo = m_trialDecks.empty()
                              ? 0
                              : std::uniform_int_distribution<size_t>(0, m_trialDecks.size() - 1)(
                                    *std::make_unique<std::random_device>());
}

const TrialDeck* DeckManager::getTrialDeckData() const {
    // The pointer leads into the list and is of no use any more once setTrialDecks() or empty()
    // has replaced it.
    return m_trialDecks.empty() ? nullptr : &m_trialDecks[m_activeTrialDeckNo];
}

void DeckManager::updateDecksCharacter(uint64_t userCharacterId,
                                       const std::vector<int>& evolvedChildIds) {
    const auto isMember = [userCharacterId](const Deck& deck) {
        return deck.getMemberIds().contains(userCharacterId);
    };
    // Nothing is copied or registered when the character is in none of the crews.
    if (std::ranges::none_of(m_decks, isMember)) {
        return;
    }
    // The crews are copied before the loop alters them, so that memory can follow when the
    // database change is undone.
    KorvelDatabase::current->whenUndone([this, before = m_decks] {
        m_decks = before;
        DeckedCharacters::update();
    });
    DeckCharacters characters;
    for (size_t index = 0; index < m_decks.size(); ++index) {
        Deck& deck = m_decks[index];
        for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
            // These are copies of the two places; the crew itself changes with setSlot() below.
            auto [main, support] = deck.getSlot(slot);
            if (main.getId() == userCharacterId) {
                const int form = main.getForm();
                main = characters.renew(main, evolvedChildIds);
                // Only the number of the form is written to the row, and only if it has changed.
                // Somebody who is gone has no form to store.
                if (main.isTaken() && main.getForm() != form) {
                    UserDeckModel::setChildIndex(m_type, static_cast<int>(index) + 1, slot + 1,
                                                 main.getForm());
                }
            }
            if (support.getId() == userCharacterId) {
                support = characters.seat(userCharacterId, -1);
            }
            deck.setSlot(slot, {std::move(main), std::move(support)});
        }
    }
    DeckedCharacters::update();
}

bool DeckManager::setMultiQuestDeckCaptainsAndShip(uint64_t userCharacterId) {
    DeckCharacters characters;
    DeckCharacter leader = characters.get(userCharacterId, 0);
    // The wanted character is tried in form 0 first.
    if (!leader) {
        // The hero is known only from a reply, and not any more after a restart.
        leader = findFirstFighter(korveldb::UserCharacter::CoopSkillLevel > 0);
    }
    const auto isOther = [&leader](const CharacterDataLite& character) {
        return !leader || (character.userCharacterId != leader->userCharacterId &&
                           !CharacterGroups::isIdentical(character, *leader));
    };
    DeckCharacter captain = getInstance().getActiveDeck().getCharacterData(Deck::CAPTAIN);
    // The captain of the active crew is kept unless he is the leader or counts as the same
    // character; then the first other fighter takes over. With no leader at all, anybody will do.
    if (!captain || !isOther(*captain)) {
        captain = findFirstFighter({}, isOther);
    }
    Deck deck(formatOf(m_type));
    deck.setCharacterData(Deck::CAPTAIN, captain);
    deck.setMultiBattleLeaderCharacterData(leader);
    deck.shipUniqueId = ShipDataManager::getBrightsailUniqueId();
    for (size_t index = 0; index < m_decks.size(); ++index) {
        // Each crew gets the same members and ship, and setDeck() marks it for the server. While
        // trial crews are lent, setDeck() leaves the crews alone.
        setDeck(index, deck);
    }
    // False when no captain was found or the first ship's id is 0.
    return captain && deck.shipUniqueId;
}

uint64_t DeckManager::getActiveDeckLeaderCharcterUniqueId() const {
    // Before the crews are loaded the row itself is asked: crew numbers count from 1 there, and
    // sequence number 1 is the captain's slot.
    if (m_decks.empty()) {
        return findRows<UserDeck>(UserDeck::DeckType == int{m_type} &&
                                  UserDeck::DeckNo == getStoredActiveDeckNo() + 1 &&
                                  UserDeck::SeqNo == 1)
            .first(&UserDeck::uniqueId, 0);
    }
    const DeckCharacter& captain = getActiveDeck().getCharacterData(Deck::CAPTAIN);
    // A captain who can't be built reads as null, so the answer is 0 for him as for an empty slot.
    return captain ? captain->userCharacterId : 0;
}

int DeckManager::getActiveDeckLeaderCharacterId() const {
    // Without loaded crews the captain's id comes from the stored row and his characterId from the
    // row of the character; -1 if there is none.
    if (m_decks.empty()) {
        return findRows<UserCharacterModel>(UserCharacterModel::ServerId ==
                                            getActiveDeckLeaderCharcterUniqueId())
            .first(&UserCharacterModel::characterId, -1);
    }
    const DeckCharacter& captain = getActiveDeck().getCharacterData(Deck::CAPTAIN);
    return captain ? captain->characterId : -1;
}

void DeckManager::countCharacters(std::unordered_map<uint64_t, int>& counts) const {
    for (const Deck& deck : m_decks) {
        // The ids come as a set, so a crew adds at most 1 for a member. The numbers are added to
        // what the map already holds, which lets a caller sum up several managers; lent crews
        // aren't counted.
        for (const uint64_t member : deck.getMemberIds()) {
            ++counts[member];
        }
    }
}
