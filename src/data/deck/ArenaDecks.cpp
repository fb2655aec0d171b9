#include "data/deck/ArenaDecks.h"

#include <algorithm>
#include <string>
#include <utility>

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
    int firstPosition;
    int (*getActive)();
    void (*setActive)(int);
} kRows[]{
    {8, 1, UserModel::getPAAtkActiveDeckNo, UserModel::setPAAtkActiveDeckNo},
    {8, 9, UserModel::getPADefActiveDeckNo, UserModel::setPADefActiveDeckNo},
    {24, 17, UserModel::getPAGPActiveDeckNo, UserModel::setPAGPActiveDeckNo},
    {8, 41, UserModel::getPAARActiveDeckNo, UserModel::setPAARActiveDeckNo},
};
constexpr int kLastPosition = 48;

const auto& rowOf(ArenaKind kind) {
    return kRows[static_cast<size_t>(kind)];
}

// Of the grand party a whole party is in use.
size_t choicesOf(ArenaKind kind) {
    return rowOf(kind).count / (kind == ArenaKind::GrandParty ? ArenaDecks::DECKS_OF_PARTY : 1);
}

size_t storedActive(ArenaKind kind) {
    const auto number = static_cast<size_t>(rowOf(kind).getActive() - 1);
    return number < choicesOf(kind) ? number : 0;
}

void storeActive(ArenaKind kind, size_t number) {
    rowOf(kind).setActive(static_cast<int>(number) + 1);
}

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

struct ArenaDecks::StoredDeck {
    std::array<UserZurovezEraroDeckModel::Slot, ArenaDeck::PLACES> slots{};
    int leader = ArenaDeck::NOBODY;

    static StoredDeck read(const ServerObject& deck);
    void store(int position) const;
};

ArenaDecks::StoredDeck ArenaDecks::StoredDeck::read(const ServerObject& deck) {
    StoredDeck stored;
    for (const yajl_val entry : deck.items("user_pirates_deck_characters")) {
        const ServerObject member(entry);
        const int64_t place = member.integer("position") - 1;
        if (place < 0 || place >= ArenaDeck::PLACES) {
            continue;
        }
        const auto formId = static_cast<int>(member.integer("versus_child_character_id"));
        const auto whole = formId ? VersusForms::createWhole(formId) : nullptr;
        stored.slots[place] = {member.id("user_character_id"), whole ? whole->childIndex : -1};
        stored.leader = member.flag("leader") ? static_cast<int>(place) : stored.leader;
    }
    return stored;
}

void ArenaDecks::StoredDeck::store(int position) const {
    UserZurovezEraroDeckModel::remove(position);
    UserZurovezEraroDeckModel::insert(position, slots, leader);
}

ArenaDecks& ArenaDecks::getInstance() {
    static ArenaDecks instance;
    return instance;
}

void ArenaDecks::empty() {
    for (const ArenaKind kind : kKinds) {
        m_decks[index(kind)].assign(rowOf(kind).count, {});
    }
    m_active = {};
    m_changed = {};
    m_hidden.clear();
    DeckedCharacters::update();
}

int ArenaDecks::getPosition(ArenaKind kind, size_t number) {
    return rowOf(kind).firstPosition + static_cast<int>(number);
}

void ArenaDecks::load() {
    std::set<int> all;
    for (int position = 1; position <= kLastPosition; ++position) {
        all.insert(position);
    }
    read(all);
    m_changed = {};
}

bool ArenaDecks::reload() try {
    load();
    return true;
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "ArenaDecks", "%s", fault.what());
    return false;
}

void ArenaDecks::read(const std::set<int>& positions) {
    const auto rows = litesql::select<UserZurovezEraroDeckModel>().all();
    const auto deckAt = [this](int position) -> ArenaDeck& {
        const ArenaKind kind = kindAt(position);
        return m_decks[index(kind)][position - rowOf(kind).firstPosition];
    };
    for (const int position : positions) {
        deckAt(position) = {};
    }
    std::erase_if(m_hidden, [&positions](const auto& hidden) {
        return positions.contains(hidden.first.first);
    });
    for (const ArenaKind kind : kKinds) {
        m_active[index(kind)] = storedActive(kind);
    }
    DeckCharacters characters;
    bool isSomebodyGone = false;
    for (const UserZurovezEraroDeckModel& row : rows) {
        if (!positions.contains(row.deckNo)) {
            continue;
        }
        DeckCharacter member = characters.get(row.charaID, row.selectedChildCharacterIndex);
        if (member && member->hasVersusChildCharacters) {
            member = characters.get(row.charaID, 0);
        }
        if (!member) {
            if (DeckCharacters::isGone(row.charaID)) {
                isSomebodyGone = true;
            } else {
                m_hidden[{row.deckNo, row.charaPos - 1}] = {
                    row.charaID, row.selectedChildCharacterIndex, row.isGpLeader};
            }
            continue;
        }
        ArenaDeck& deck = deckAt(row.deckNo);
        deck.put(row.charaPos - 1, std::move(member));
        if (row.isGpLeader) {
            deck.setLeaderPlace(row.charaPos - 1);
        }
    }
    // The server has them still, or has put somebody else there.
    if (isSomebodyGone) {
        kSaveState.set(UNKNOWN);
    }
    DeckedCharacters::update();
}

ArenaDecks::StoredDeck ArenaDecks::toStore(ArenaKind kind, size_t number) const {
    const ArenaDeck& deck = get(kind, number);
    StoredDeck stored{.leader = deck.getLeaderPlace()};
    for (int place = 0; place < ArenaDeck::PLACES; ++place) {
        const auto hidden = m_hidden.find({getPosition(kind, number), place});
        if (const DeckCharacter& member = deck.at(place)) {
            stored.slots[place] = {member->userCharacterId, member->childIndex};
        } else if (hidden != m_hidden.end()) {
            stored.slots[place] = {hidden->second.characterId, hidden->second.childIndex};
            if (hidden->second.isLeader && !deck.getLeader()) {
                stored.leader = place;
            }
        }
    }
    return stored;
}

void ArenaDecks::commit() const {
    litesql::Transaction transaction(korveldb::KorvelDatabase::current.get());
    for (const ArenaKind kind : kKinds) {
        storeActive(kind, getActive(kind));
        for (size_t number = 0; number < getCount(kind); ++number) {
            toStore(kind, number).store(getPosition(kind, number));
        }
    }
    transaction.commit();
}

const ArenaDeck& ArenaDecks::get(ArenaKind kind, size_t number) const {
    static const ArenaDeck none;
    return number < getCount(kind) ? m_decks[index(kind)][number] : none;
}

void ArenaDecks::set(ArenaKind kind, size_t number, const ArenaDeck& deck) {
    if (number < getCount(kind)) {
        m_decks[index(kind)][number] = deck;
        std::erase_if(m_hidden, [&, position = getPosition(kind, number)](const auto& hidden) {
            return hidden.first.first == position && deck.at(hidden.first.second);
        });
        m_changed[index(kind)].insert(number);
        DeckedCharacters::update();
    }
}

void ArenaDecks::setActive(ArenaKind kind, size_t number) {
    if (number < choicesOf(kind)) {
        m_active[index(kind)] = number;
    }
}

void ArenaDecks::takeActive(ArenaKind kind, size_t number) {
    setActive(kind, number);
    storeActive(kind, getActive(kind));
}

const DeckCharacter& ArenaDecks::getLeader(size_t party) const {
    const size_t first = party * DECKS_OF_PARTY;
    size_t number = first;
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
    send(kind, {.offersRetry = true}, false, agent, std::move(done));
}

void ArenaDecks::saveFirstCrews(RZHttpAgent& agent, AsyncCallback done) {
    send(ArenaKind::AssaultRumble, {.statusHandling = {{400, HTTPERROR_HANDLING_CALLBACK}}}, true,
         agent, std::move(done));
}

void ArenaDecks::send(ArenaKind kind, ServerCall call, bool isFirst, RZHttpAgent& agent,
                      AsyncCallback done) {
    std::set<size_t>& changed = m_changed[index(kind)];
    // The server learns of another crew in use by the crews themselves, but for the grand party.
    if (kind == ArenaKind::GrandParty) {
        keepNote([&] { storeActive(kind, getActive(kind)); });
    } else if (const size_t stored = storedActive(kind); stored != getActive(kind)) {
        changed.insert({stored, getActive(kind)});
    }
    if (changed.empty()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // What changes meanwhile is sent the next time.
    const std::set<size_t> sent = std::exchange(changed, {});
    std::vector<std::string> decks;
    for (const size_t number : sent) {
        decks.push_back(json(kind, number));
    }
    std::vector<JsonMember> members;
    if (isFirst) {
        members.emplace_back("first_time", true);
    }
    members.push_back(JsonMember::json("user_pirates_decks", jsonArray(decks)));
    call.path = "/user_pirates_decks/bulk_update";
    call.body = jsonObject(members);
    const auto read = [](const JsonTree& reply) {
        return ServerObject(reply).text("status") == "ok" ? ASYNC_RESULT_SUCCESS
                                                          : ASYNC_RESULT_FAILURE;
    };
    const auto end = [this, kind, sent, done = std::move(done)](RZHttpAgent& same,
                                                                ASYNC_RESULT result) {
        // Known only once the crews are stored: else they are saved once more, or fetched.
        if (result == ASYNC_RESULT_SUCCESS && keepNote([this] { commit(); })) {
            kSaveState.set(ENDED);
        } else {
            m_changed[index(kind)].insert(sent.begin(), sent.end());
        }
        done(same, result);
    };
    // Nothing has changed there, and the next save sends the same again.
    call.judge = [](const RZHttpError& error) {
        if (error.isRefusal()) {
            kSaveState.set(ENDED);
        }
        return judgeNews(error);
    };
    kSaveState.set(UNKNOWN);
    callServer(agent, call, read, end);
}

void ArenaDecks::chooseAttackDeck(size_t number, RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this, number](const JsonTree& reply) {
        if (ServerObject(reply).text("status") != "ok") {
            return ASYNC_RESULT_FAILURE;
        }
        takeActive(ArenaKind::Attack, number);
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            endChange();
        }
        done(same, result);
    };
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
        if (result == ASYNC_RESULT_SUCCESS && batchTag == 0) {
            load();
        }
        return result;
    };
    const auto end = [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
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
    if (!YAJL_IS_ARRAY(root.member("user_pirates_decks"))) {
        return ASYNC_RESULT_FAILURE;
    }
    if (isComplete) {
        UserZurovezEraroDeckModel::deleteAll();
        for (const ArenaKind kind :
             {ArenaKind::Attack, ArenaKind::Defence, ArenaKind::AssaultRumble}) {
            storeActive(kind, 0);
        }
    }
    for (const yajl_val entry : root.items("user_pirates_decks")) {
        const ServerObject deck(entry);
        const int64_t position = deck.integer("position");
        if (position < 1 || position > kLastPosition) {
            continue;
        }
        const ArenaKind kind = kindAt(static_cast<int>(position));
        StoredDeck::read(deck).store(static_cast<int>(position));
        if (deck.flag("active") && kind != ArenaKind::GrandParty) {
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
    m_wasUnknown = isUnknown();
    kSaveState.set(UNKNOWN);
}

void ArenaDecks::fetchChanged(const std::vector<int>& positions, RZHttpAgent& agent,
                              AsyncCallback done) {
    if (positions.empty()) {
        endChange();
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    fetch(positions, agent, [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            endChange();
        }
        done(same, result);
    });
}

void ArenaDecks::endChange() {
    kSaveState.set(m_wasUnknown ? UNKNOWN : ENDED);
}

void ArenaDecks::updateCharacter(uint64_t userCharacterId,
                                 const std::vector<int>& evolvedChildIds) {
    DeckCharacters characters;
    for (const ArenaKind kind : kKinds) {
        for (size_t number = 0; number < getCount(kind); ++number) {
            ArenaDeck& deck = m_decks[index(kind)][number];
            for (int place = 0; place < ArenaDeck::PLACES; ++place) {
                const DeckCharacter before = deck.at(place);
                if (!before || before->userCharacterId != userCharacterId) {
                    continue;
                }
                DeckCharacter now = characters.renew(*before, evolvedChildIds);
                if (now && now->childIndex != before->childIndex) {
                    UserZurovezEraroDeckModel::setChildIndex(getPosition(kind, number), place + 1,
                                                             now->childIndex);
                }
                deck.put(place, std::move(now));
            }
        }
    }
    DeckedCharacters::update();
}

void ArenaDecks::countCharacters(std::unordered_map<uint64_t, int>& counts) const {
    for (const auto& decks : m_decks) {
        for (const ArenaDeck& deck : decks) {
            std::set<uint64_t> members;
            for (int place = 0; place < ArenaDeck::PLACES; ++place) {
                if (const DeckCharacter& member = deck.at(place)) {
                    members.insert(member->userCharacterId);
                }
            }
            for (const uint64_t member : members) {
                ++counts[member];
            }
        }
    }
}
