/*
 * Keeps the arena crews of all four kinds in memory, in the phone's table and in step with the
 * server. Edits mark a crew in m_changed; send() stores the marked crews as unsent, sends them,
 * and stores them again as sent once the server has agreed. Fetched crews take the way through the
 * table: take() writes them there, sparing the unsent ones, and read() builds the crews in memory
 * from it. A stored save state is set to unknown before a change goes out and to ended once its
 * end is clear, so that fetchIfUnknown() knows when to ask the server for everything.
 */
#include "data/deck/ArenaDecks.h"

#include <algorithm>
#include <string>
#include <utility>

#include "data/WholeReading.h"
#include "data/character/VersusForms.h"
#include "data/deck/DeckCharacters.h"
#include "data/deck/DeckedCharacters.h"
#include "db/models/PhoneNote.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "db/models/user/UserZurovezEraroDeckModel.h"
#include "framework/core/Log.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::writeIds;

namespace {

constexpr ArenaKind kKinds[]{ArenaKind::Attack, ArenaKind::Defence, ArenaKind::GrandParty,
                             ArenaKind::AssaultRumble};

// The number of the crew in use stands in a column of its own for each kind, counted from 1.
constexpr struct {
    size_t count;
    // The kinds share one row of positions without gaps: 1 to 8, 9 to 16, 17 to 40 and 41 to 48.
    // Each first position has to be the one before plus its count.
    int firstPosition;
    int (*getActive)();
    void (*setActive)(int);
} kRows[]{
    {8, 1, UserModel::getPAAtkActiveDeckNo, UserModel::setPAAtkActiveDeckNo},
    {8, 9, UserModel::getPADefActiveDeckNo, UserModel::setPADefActiveDeckNo},
    {24, 17, UserModel::getPAGPActiveDeckNo, UserModel::setPAGPActiveDeckNo},
    {8, 41, UserModel::getPAARActiveDeckNo, UserModel::setPAARActiveDeckNo},
};
// The end of the last row, 41 + 8 - 1. It has to change together with the table above.
constexpr int kLastPosition = 48;

const auto& rowOf(ArenaKind kind) {
    // The kind's value is the index, so the rows must stand in the order of ArenaKind.
    return kRows[static_cast<size_t>(kind)];
}

// Of the grand party a whole party is in use.
size_t choicesOf(ArenaKind kind) {
    return rowOf(kind).count / (kind == ArenaKind::GrandParty ? ArenaDecks::DECKS_OF_PARTY : 1);
}

size_t storedActive(ArenaKind kind) {
    // A stored 3 gives 2. A stored 0 gives -1, which turns into a huge number by the cast and so
    // falls back to 0 like any other number that is too large.
    const auto number = static_cast<size_t>(rowOf(kind).getActive() - 1);
    return number < choicesOf(kind) ? number : 0;
}

void storeActive(ArenaKind kind, size_t number) {
    rowOf(kind).setActive(static_cast<int>(number) + 1);
}

// The last kind that begins at or before the position wins, which needs kKinds in rising order: 20
// is past 17 but not 41, so it is the grand party. Positions outside 1 to 48 also get a kind, so
// callers check the range themselves.
ArenaKind kindAt(int position) {
    ArenaKind found = ArenaKind::Attack;
    for (const ArenaKind kind : kKinds) {
        found = position >= rowOf(kind).firstPosition ? kind : found;
    }
    return found;
}

// Whether a save went out whose end nobody knows.
enum SaveState { UNKNOWN = 1, ENDED = 2 };
constexpr StoredValue<int> kSaveState("zurovez_eraro_deck_save_state");

// The id comes apart from the member, because somebody whom the game can't build has an id but no
// character. An empty place is sent too, with null for its ids. Place 5 goes out as position 6
// with type 2, the first of the reserves.
std::string memberJson(const DeckCharacter& member, uint64_t userCharacterId, int place,
                       bool isLeader) {
    const auto idOrNull = [](const char* name, uint64_t id) {
        return id ? JsonMember(name, id) : JsonMember::json(name, "null");
    };
    std::vector<JsonMember> members{
        {"position", place + 1},
        idOrNull("user_character_id", userCharacterId),
        {"character_type", place < ArenaDeck::MAIN_PLACES ? 1 : 2},
        idOrNull("versus_child_character_id",
                 member && member->isVersusForm() ? static_cast<uint64_t>(member->characterId) : 0),
    };
    if (isLeader) {
        members.emplace_back("leader", true);
    }
    return jsonObject(members);
}

}  // namespace

// The form of a crew between the server's JSON, the table and an ArenaDeck: just ids, form indexes
// and the leader's place.
struct ArenaDecks::StoredDeck {
    std::array<UserZurovezEraroDeckModel::Slot, ArenaDeck::PLACES> slots{};
    int leader = ArenaDeck::NOBODY;

    static StoredDeck read(const ServerObject& deck);
    void store(int position, bool isUnsent) const;
};

ArenaDecks::StoredDeck ArenaDecks::StoredDeck::read(const ServerObject& deck) {
    StoredDeck stored;
    for (const yajl_val entry : deck.items("user_pirates_deck_characters")) {
        const ServerObject member(entry);
        const int64_t place = member.integer("position") - 1;
        // The server counts places from 1 to 8. An entry outside that is skipped, as it would
        // write past the slots.
        if (place < 0 || place >= ArenaDeck::PLACES) {
            continue;
        }
        const auto formId = static_cast<int>(member.integer("versus_child_character_id"));
        // Without a form id, or if no character comes of it, the index is -1.
        const auto whole = formId ? VersusForms::createWhole(formId) : nullptr;
        stored.slots[place] = {member.id("user_character_id"), whole ? whole->childIndex : -1};
        stored.leader = member.flag("leader") ? static_cast<int>(place) : stored.leader;
    }
    return stored;
}

void ArenaDecks::StoredDeck::store(int position, bool isUnsent) const {
    // The old rows go first, so nobody from the former crew is left behind in the position.
    UserZurovezEraroDeckModel::remove(position);
    UserZurovezEraroDeckModel::insert(position, slots, leader, isUnsent);
}

ArenaDecks& ArenaDecks::getInstance() {
    static ArenaDecks instance;
    return instance;
}

void ArenaDecks::empty() {
    for (const ArenaKind kind : kKinds) {
        // Gives each kind its full number of crews. read() indexes them without a check and relies
        // on this size.
        m_decks[index(kind)].assign(rowOf(kind).count, {});
    }
    m_active = {};
    m_changed = {};
    DeckedCharacters::update();
}

int ArenaDecks::getPosition(ArenaKind kind, size_t number) {
    // Numbers count from 0 within a kind: number 2 of the grand party stands at 17 + 2 = 19.
    return rowOf(kind).firstPosition + static_cast<int>(number);
}

void ArenaDecks::load() {
    std::set<int> all;
    for (int position = 1; position <= kLastPosition; ++position) {
        all.insert(position);
    }
    read(all);
}

// Only what no save has sent: crews on their way to the server are stored already, as unsent.
void ArenaDecks::keepUnsaved() {
    if (std::ranges::all_of(m_changed, [](const auto& crews) { return crews.empty(); })) {
        return;
    }
    keepNote([this] {
        litesql::Transaction transaction(korveldb::KorvelDatabase::current.get());
        for (const ArenaKind kind : kKinds) {
            for (const size_t number : m_changed[index(kind)]) {
                // Stored as unsent, so the next read() marks these crews as changed again and a
                // later save sends them.
                toStore(kind, number).store(getPosition(kind, number), true);
            }
        }
        transaction.commit();
    });
}

// Builds the crews at these positions anew from the table; the others stay as they are. The
// positions must lie within 1 to 48, since they lead straight to an index.
void ArenaDecks::read(const std::set<int>& positions) {
    const auto rows = litesql::select<UserZurovezEraroDeckModel>().all();
    const auto deckAt = [this](int position) -> ArenaDeck& {
        const ArenaKind kind = kindAt(position);
        return m_decks[index(kind)][position - rowOf(kind).firstPosition];
    };
    WholeReading reading(m_decks, m_active, m_changed);
    for (const int position : positions) {
        const ArenaKind kind = kindAt(position);
        // Emptied first, because the rows below only fill places. A crew without rows ends up
        // empty, and its mark as changed comes back only through an unsent row.
        deckAt(position) = {};
        m_changed[index(kind)].erase(position - rowOf(kind).firstPosition);
    }
    for (const ArenaKind kind : kKinds) {
        m_active[index(kind)] = storedActive(kind);
    }
    DeckCharacters characters;
    bool isSomebodyGone = false;
    for (const UserZurovezEraroDeckModel& row : rows) {
        if (!positions.contains(row.deckNo)) {
            continue;
        }
        if (row.needSync) {
            const ArenaKind kind = kindAt(row.deckNo);
            m_changed[index(kind)].insert(row.deckNo - rowOf(kind).firstPosition);
        }
        CrewPlace place = characters.seat(row.charaID, row.selectedChildCharacterIndex);
        // Whoever still has forms to choose from after being seated is seated again in the first
        // one.
        if (place.member && place.member->hasVersusChildCharacters) {
            place = characters.seat(row.charaID, 0);
        }
        // In an unsent crew a missing member is no sign of a difference, since the phone's crew is
        // still to replace the server's.
        isSomebodyGone |= !place.isTaken() && !row.needSync;
        ArenaDeck& deck = deckAt(row.deckNo);
        deck.setPlace(row.charaPos - 1, std::move(place));
        if (row.isGpLeader) {
            // Has to come after the place is filled, because an empty place can't hold the leader.
            deck.setLeaderPlace(row.charaPos - 1);
        }
    }
    reading.complete();
    // The server still has whoever is gone, or has put somebody else there.
    if (isSomebodyGone) {
        kSaveState.set(UNKNOWN);
    }
    DeckedCharacters::update();
}

ArenaDecks::StoredDeck ArenaDecks::toStore(ArenaKind kind, size_t number) const {
    const ArenaDeck& deck = get(kind, number);
    StoredDeck stored{.leader = deck.getLeaderPlace()};
    for (int place = 0; place < ArenaDeck::PLACES; ++place) {
        const CrewPlace& who = deck.getPlace(place);
        // Taken from the place and not from the character, so members whom the game can't build
        // keep their id when the crew is stored again.
        stored.slots[place] = {who.getId(), who.getForm()};
    }
    return stored;
}

// The server learns of another crew in use by the crews themselves, but for the grand party.
void ArenaDecks::markActive(ArenaKind kind) {
    // Both crews are marked, as one loses the "active" flag and the other gains it: going from 1
    // to 4 marks 1 and 4. This compares with the stored number, so it has to run before
    // storeActive().
    const size_t stored = storedActive(kind);
    if (kind != ArenaKind::GrandParty && stored != getActive(kind)) {
        m_changed[index(kind)].insert({stored, getActive(kind)});
    }
}

void ArenaDecks::commit() {
    // Comes before the loop that stores the numbers in use; after it there would be no difference
    // left to find.
    std::ranges::for_each(kKinds, [this](ArenaKind kind) { markActive(kind); });
    litesql::Transaction transaction(korveldb::KorvelDatabase::current.get());
    for (const ArenaKind kind : kKinds) {
        storeActive(kind, getActive(kind));
        for (size_t number = 0; number < getCount(kind); ++number) {
            // What is still marked as changed is stored as unsent. So the same call stores a crew
            // as unsent before a request and as sent after it, once send() has taken the mark
            // away.
            toStore(kind, number).store(getPosition(kind, number), hasChanged(kind, number));
        }
    }
    transaction.commit();
}

const ArenaDeck& ArenaDecks::get(ArenaKind kind, size_t number) const {
    static const ArenaDeck none;
    return number < getCount(kind) ? m_decks[index(kind)][number] : none;
}

void ArenaDecks::set(ArenaKind kind, size_t number, const ArenaDeck& deck) {
    // A number out of range is ignored, and nothing is marked.
    if (number < getCount(kind)) {
        m_decks[index(kind)][number] = deck;
        m_changed[index(kind)].insert(number);
        DeckedCharacters::update();
    }
}

void ArenaDecks::setActive(ArenaKind kind, size_t number) {
    // Changes just the memory. The stored number stays behind on purpose of markActive(), which
    // finds the change by comparing the two.
    if (number < choicesOf(kind)) {
        m_active[index(kind)] = number;
    }
}

void ArenaDecks::takeActive(ArenaKind kind, size_t number) {
    setActive(kind, number);
    // Stores the choice at once, so markActive() sees no difference and sends nothing for it. If
    // the number was out of range, the earlier choice is stored again.
    storeActive(kind, getActive(kind));
}

const DeckCharacter& ArenaDecks::getLeader(size_t party) const {
    const size_t first = party * DECKS_OF_PARTY;
    size_t number = first;
    // Stops at the first crew of the party that has a leader, or at its last one, so the result is
    // null if none has.
    while (number < first + DECKS_OF_PARTY - 1 && !get(ArenaKind::GrandParty, number).getLeader()) {
        ++number;
    }
    return get(ArenaKind::GrandParty, number).getLeader();
}

std::string ArenaDecks::json(ArenaKind kind, size_t number) const {
    const StoredDeck stored = toStore(kind, number);
    std::vector<std::string> members;
    for (int place = 0; place < ArenaDeck::PLACES; ++place) {
        members.push_back(memberJson(get(kind, number).at(place), stored.slots[place].characterId,
                                     place, place == stored.leader));
    }
    return jsonObject({
        {"position", getPosition(kind, number)},
        {"deck_type", static_cast<int>(kind) + 1},
        {"active", kind != ArenaKind::GrandParty && number == getActive(kind)},
        JsonMember::json("user_pirates_deck_characters", jsonArray(members)),
    });
}

void ArenaDecks::save(ArenaKind kind, RZHttpAgent& agent, AsyncCallback done) {
    send(kind, {.offersRetry = true}, std::nullopt, agent, std::move(done));
}

void ArenaDecks::saveFirstCrews(FirstCrews crews, RZHttpAgent& agent, AsyncCallback done) {
    // The least crews offer a retry. For the others a status 400 goes to the callback, and no
    // retry is asked for.
    const ServerCall call =
        crews == FirstCrews::Least
            ? ServerCall{.offersRetry = true}
            : ServerCall{.statusHandling = {{400, HTTPERROR_HANDLING_CALLBACK}}};
    send(ArenaKind::AssaultRumble, call, crews, agent, std::move(done));
}

void ArenaDecks::send(ArenaKind kind, ServerCall call, std::optional<FirstCrews> first,
                      RZHttpAgent& agent, AsyncCallback done) {
    std::set<size_t>& changed = m_changed[index(kind)];
    markActive(kind);
    // Nothing to send, so done is told of success without a request. A change of party in the
    // grand party alone ends here as well, since markActive() leaves that kind out.
    if (changed.empty()) {
        keepNote([&] { storeActive(kind, getActive(kind)); });
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // Whatever becomes of the request, the next start has the same crews. Those that were made up
    // by themselves are made anew.
    if (!first) {
        // Must run while the marks are still set, so that the crews are stored as unsent.
        keepNote([this] { commit(); });
    }
    // What changes meanwhile is sent the next time.
    const std::set<size_t> sent = std::exchange(changed, {});
    std::vector<std::string> decks;
    for (const size_t number : sent) {
        decks.push_back(json(kind, number));
    }
    std::vector<JsonMember> members;
    if (first == FirstCrews::Proper) {
        members.emplace_back("first_time", true);
    }
    members.push_back(JsonMember::json("user_pirates_decks", jsonArray(decks)));
    call.path = "/user_pirates_decks/bulk_update";
    call.body = jsonObject(members);
    const auto read = [](const JsonTree& reply) {
        // A reply counts as success only if its own status says "ok".
        return ServerObject(reply).text("status") == "ok" ? ASYNC_RESULT_SUCCESS
                                                          : ASYNC_RESULT_FAILURE;
    };
    const auto end = [this, kind, first, sent, done = std::move(done)](RZHttpAgent& same,
                                                                       ASYNC_RESULT result) {
        // Ended only once the crews are stored: else they are saved once more, or fetched.
        if (result == ASYNC_RESULT_SUCCESS && keepNote([this] { commit(); })) {
            kSaveState.set(ENDED);
        } else if (result != ASYNC_RESULT_SUCCESS && first) {
            // Crews made up for the first time were not stored before sending, so reading the
            // table brings back what was there before them.
            load();
        } else {
            // Reached after a failed ordinary save, and also if the server agreed but the crews
            // couldn't be stored. The marks return and join those set meanwhile.
            m_changed[index(kind)].insert(sent.begin(), sent.end());
        }
        done(same, result);
    };
    // After a refusal nothing has changed at the server, and the next save sends the same again.
    call.judge = [](const RZHttpError& error) {
        if (error.isRefusal()) {
            kSaveState.set(ENDED);
        }
        return judgeNews(error);
    };
    // Set before the request goes out, so that a game closed before the reply still finds at its
    // next start that the end is unknown.
    kSaveState.set(UNKNOWN);
    callServer(agent, call, read, end);
}

void ArenaDecks::chooseAttackDeck(size_t number, RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this, number](const JsonTree& reply) {
        if (ServerObject(reply).text("status") != "ok") {
            return ASYNC_RESULT_FAILURE;
        }
        // The server already has this choice, so it is stored directly and needs no save of the
        // crews.
        takeActive(ArenaKind::Attack, number);
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            endChange();
        }
        done(same, result);
    };
    // Has to come before the request, as it remembers the state that endChange() goes back to.
    // After a failure the state stays unknown.
    beginChange();
    callServer(agent,
               {.path = "/user_pirates_decks/change_attack_deck_active.json",
                .body = jsonObject({{"activate_deck_position", static_cast<int>(number) + 1}}),
                .offersRetry = true},
               read, end);
}

void ArenaDecks::fetch(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [this, batchTag](const JsonTree& reply) {
        const ASYNC_RESULT result = take(reply, true);
        // With another batchTag only the table is brought up to date, and the crews in memory stay
        // as they were until something calls load().
        if (result == ASYNC_RESULT_SUCCESS && batchTag == 0) {
            load();
        }
        return result;
    };
    const auto end = [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            // Now the table agrees with the server but for the unsent crews, so no earlier save is
            // in doubt any more.
            kSaveState.set(ENDED);
        }
        done(same, result);
    };
    callServer(agent, {.path = "/user_pirates_decks.json", .body = "", .batchTag = batchTag}, read,
               end);
}

void ArenaDecks::fetch(const std::vector<int>& positions, RZHttpAgent& agent, AsyncCallback done) {
    const auto readThese = [this, positions](const JsonTree& reply) {
        const ASYNC_RESULT result = take(reply, false);
        if (result == ASYNC_RESULT_SUCCESS) {
            // Reads back just the crews that were asked for. The save state isn't touched here;
            // fetchChanged() sees to that.
            read({positions.begin(), positions.end()});
        }
        return result;
    };
    const std::string body = jsonObject({JsonMember::json("positions", writeIds(positions))});
    callServer(agent, {.path = "/user_pirates_decks.json", .body = body}, readThese,
               std::move(done));
}

// The whole table is another one only if the server has told all crews.
ASYNC_RESULT ArenaDecks::take(const JsonTree& reply, bool isComplete) {
    const ServerObject root(reply);
    // Checked before anything is removed, so an answer without the list leaves the table as it
    // was.
    if (!YAJL_IS_ARRAY(root.member("user_pirates_decks"))) {
        return ASYNC_RESULT_FAILURE;
    }
    // These crews hold edits that the server doesn't know yet, so they are neither removed nor
    // overwritten below.
    const std::set<int> unsent = UserZurovezEraroDeckModel::getUnsynced();
    std::set<ArenaKind> withOwnActive;
    for (const ArenaKind kind : kKinds) {
        // The phone's own choice stays for the grand party, and wherever the crew in use is itself
        // unsent. For the others a complete answer starts from the first crew, until an entry says
        // "active".
        if (kind == ArenaKind::GrandParty ||
            unsent.contains(getPosition(kind, storedActive(kind)))) {
            withOwnActive.insert(kind);
        } else if (isComplete) {
            storeActive(kind, 0);
        }
    }
    // Skipped altogether for a partial answer, which says nothing of the crews it leaves out.
    for (int position = 1; isComplete && position <= kLastPosition; ++position) {
        if (!unsent.contains(position)) {
            UserZurovezEraroDeckModel::remove(position);
        }
    }
    for (const yajl_val entry : root.items("user_pirates_decks")) {
        const ServerObject deck(entry);
        const int64_t told = deck.integer("position");
        // Out of range, kindAt() would still name a kind and the crew would be stored at a
        // position that no kind has.
        if (told < 1 || told > kLastPosition) {
            continue;
        }
        const auto position = static_cast<int>(told);
        const ArenaKind kind = kindAt(position);
        if (!unsent.contains(position)) {
            StoredDeck::read(deck).store(position, false);
        }
        if (deck.flag("active") && !withOwnActive.contains(kind)) {
            // Position 11 belongs to Defence, which begins at 9, so number 2 is stored there.
            storeActive(kind, static_cast<size_t>(position - rowOf(kind).firstPosition));
        }
    }
    return ASYNC_RESULT_SUCCESS;
}

void ArenaDecks::fetchIfUnknown(RZHttpAgent& agent, AsyncCallback done) {
    isUnknown() ? fetch(agent, std::move(done)) : done(agent, ASYNC_RESULT_SUCCESS);
}

bool ArenaDecks::isUnknown() const {
    return kSaveState() == UNKNOWN;
}

void ArenaDecks::beginChange() {
    // Remembered because a change that ends well says nothing about an earlier save whose end is
    // unknown. There is room for one such state, so beginChange() and endChange() go in pairs.
    m_wasUnknown = isUnknown();
    kSaveState.set(UNKNOWN);
}

void ArenaDecks::fetchChanged(const std::vector<int>& positions, RZHttpAgent& agent,
                              AsyncCallback done) {
    // No crew was touched by the change, so it ends without asking the server.
    if (positions.empty()) {
        endChange();
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    fetch(positions, agent, [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // After a failure the state stays unknown, and fetchIfUnknown() will fetch the whole
        // table.
        if (result == ASYNC_RESULT_SUCCESS) {
            endChange();
        }
        done(same, result);
    });
}

void ArenaDecks::endChange() {
    kSaveState.set(m_wasUnknown ? UNKNOWN : ENDED);
}

// Renews a character in every crew that holds him, by his id, so members whom the game couldn't
// build are found as well. The crews aren't marked as changed.
void ArenaDecks::updateCharacter(uint64_t userCharacterId,
                                 const std::vector<int>& evolvedChildIds) {
    DeckCharacters characters;
    for (const ArenaKind kind : kKinds) {
        for (size_t number = 0; number < getCount(kind); ++number) {
            ArenaDeck& deck = m_decks[index(kind)][number];
            for (int place = 0; place < ArenaDeck::PLACES; ++place) {
                const CrewPlace& before = deck.getPlace(place);
                if (before.getId() != userCharacterId) {
                    continue;
                }
                // Registered before the crew changes, with a copy of it as it was. If the database
                // takes its changes back, the memory follows.
                korveldb::KorvelDatabase::current->whenUndone([=, this, old = deck] {
                    m_decks[index(kind)][number] = old;
                    DeckedCharacters::update();
                });
                CrewPlace now = characters.renew(before, evolvedChildIds);
                // The table needs a new index only if he is still there in another form.
                if (now.isTaken() && now.getForm() != before.getForm()) {
                    UserZurovezEraroDeckModel::setChildIndex(getPosition(kind, number), place + 1,
                                                             now.getForm());
                }
                // The reference before points into this crew, so it must not be read as the old
                // state after this call.
                deck.setPlace(place, std::move(now));
            }
        }
    }
    DeckedCharacters::update();
}

void ArenaDecks::countCharacters(std::unordered_map<uint64_t, int>& counts) const {
    for (const auto& decks : m_decks) {
        for (const ArenaDeck& deck : decks) {
            for (const uint64_t member : deck.getMemberIds()) {
                // Adds to what the caller has counted already. A crew counts a member once, as its
                // ids are a set, so somebody in three crews gets 3 more.
                ++counts[member];
            }
        }
    }
}
