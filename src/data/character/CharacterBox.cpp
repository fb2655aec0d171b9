/*
 * Keeps the player's characters in memory as shared records and in step with the UserCharacter
 * table. SlicedWork calls readMore for one slice of rows after another, by rising row id, with
 * m_lastRow marking how far it has come. Changed characters are only noted by their server ids and
 * read again at the next access or slice. The static functions all go through the one Box, which
 * is also cleared through AccountCache.
 */
#include "data/character/CharacterBox.h"

#include <set>
#include <unordered_map>
#include <unordered_set>

#include "data/SlicedWork.h"
#include "data/character/CharacterDataFactory.h"
#include "db/models/AccountCache.h"
#include "db/models/Rows.h"
#include "db/user/KorvelDatabase.h"
#include "db/user/UserCharacter.h"

using korveldb::UserCharacter;

namespace {

constexpr int kRowsAtOnce = 50;

class Box final : AccountCache {
public:
    static Box& instance() {
        // Never destroyed: the engine's scheduler may have gone before.
        static Box& box = *new Box;
        return box;
    }

    void clear() {
        // The work stops before the lists are emptied, and m_lastRow goes back to 0, so the next
        // loading begins at the first row.
        m_work.stop();
        m_characters.clear();
        m_changed.clear();
        m_synchronised.clear();
        m_lastRow = 0;
    }

    // Reads changes only when somebody asks, so several updates in a row cost a single query. The
    // reference is to the living list, which later calls alter; CharacterBox::all therefore hands
    // out a copy.
    const LiteCharacterList& characters() {
        if (!m_changed.empty()) {
            readChanged();
        }
        return m_characters;
    }

    void update(const std::vector<uint64_t>& ids) {
        m_changed.insert(ids.begin(), ids.end());
        if (auto* const database = korveldb::KorvelDatabase::current.get()) {
            // If the writing is undone, records read in the meantime may hold values that no
            // longer apply, so the same ids are marked once more. The callback has its own copy of
            // the ids, as the caller's list may be gone by then.
            database->whenUndone([this, ids] { m_changed.insert(ids.begin(), ids.end()); });
        }
    }

    SlicedWork& work() { return m_work; }
    std::unordered_set<uint64_t>& synchronised() { return m_synchronised; }

private:
    void empty() override { clear(); }

    // Returns whether there may be more: a full slice means go on. 120 rows take slices of 50, 50
    // and 20; 100 rows need a third, empty one, which leaves m_lastRow alone.
    bool readMore() {
        readChanged();
        const auto rows =
            findRows<UserCharacter>(UserCharacter::Id > m_lastRow).limit(kRowsAtOnce).all();
        for (auto& character : CharacterDataFactory::bulkCreateLiteCharacterData(rows)) {
            m_characters.push_back(std::move(character));
        }
        if (!rows.empty()) {
            m_lastRow = rows.back().id;
        }
        return rows.size() == kRowsAtOnce;
    }

    // Compares the noted ids with the table. A character found in both list and table is replaced,
    // one missing from the table is removed, and one missing from the list is appended.
    void readChanged() {
        std::vector<UserCharacter> rows =
            findRows<UserCharacter>(UserCharacter::ServerId.in(m_changed)).all();
        if (!m_work.isDone()) {
            // While loading goes on, rows beyond m_lastRow are left to the coming slices; added
            // here as well, they would stand in the list twice.
            std::erase_if(rows, [this](const UserCharacter& row) { return row.id > m_lastRow; });
        }
        std::unordered_map<uint64_t, std::shared_ptr<const CharacterDataLite>> read;
        for (auto& character : CharacterDataFactory::bulkCreateLiteCharacterData(rows)) {
            const uint64_t id = character->userCharacterId;
            read[id] = std::move(character);
        }
        // Only after the reading: if that fails, the characters are still to be read.
        const std::set<uint64_t> changed = std::exchange(m_changed, {});
        // Replaces records in place, so the order stays. The predicate is true only for ids
        // without a row: the handle isn't empty after its value was moved out. Holders of the old
        // record keep it unchanged.
        std::erase_if(m_characters, [&](auto& character) {
            if (!changed.contains(character->userCharacterId)) {
                return false;
            }
            auto now = read.extract(character->userCharacterId);
            if (now) {
                character = std::move(now.mapped());
            }
            return now.empty();
        });
        // The others are new. The next start reads them in the same order.
        for (const UserCharacter& row : rows) {
            // Replaced characters were already taken out of the map, so extract finds only new
            // ones. Going through the rows rather than the map keeps the order of the query, as an
            // unordered map has none.
            if (auto added = read.extract(row.serverId)) {
                m_characters.push_back(std::move(added.mapped()));
            }
        }
    }

    SlicedWork m_work{[this] { return readMore(); }};
    LiteCharacterList m_characters;
    std::set<uint64_t> m_changed;
    std::unordered_set<uint64_t> m_synchronised;
    int m_lastRow = 0;
};

}  // namespace

void CharacterBox::startLoading() {
    // Does nothing while loading runs or after it is done, so it can be called repeatedly without
    // reading the table twice.
    if (!Box::instance().work().isRunning() && !isLoaded()) {
        Box::instance().work().start();
    }
}

void CharacterBox::waitUntilLoaded(FastDelegate0 done) {
    Box::instance().work().wait(std::move(done));
}

bool CharacterBox::isLoaded() {
    return Box::instance().work().isDone();
}

void CharacterBox::pauseLoading(bool isPaused) {
    Box::instance().work().pause(isPaused);
}

void CharacterBox::clear() {
    Box::instance().clear();
}

LiteCharacterList CharacterBox::all() {
    return Box::instance().characters();
}

// Searches the list from the start and first has noted changes read, so a call may cost a query.
std::shared_ptr<const CharacterDataLite> CharacterBox::find(uint64_t userCharacterId) {
    for (const auto& character : Box::instance().characters()) {
        if (character->userCharacterId == userCharacterId) {
            return character;
        }
    }
    return nullptr;
}

void CharacterBox::update(const std::vector<uint64_t>& userCharacterIds) {
    Box::instance().update(userCharacterIds);
}

bool CharacterBox::isSync(uint64_t userCharacterId) {
    return Box::instance().synchronised().contains(userCharacterId);
}

void CharacterBox::setSync(uint64_t userCharacterId) {
    Box::instance().synchronised().insert(userCharacterId);
}
