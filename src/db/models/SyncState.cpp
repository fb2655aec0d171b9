/*
 * Keeps a level in the row of each downloaded table: 0 is clean, a small number counts the open
 * updates, and kDirty is too high for their ends to bring it down to 0. When the database can't
 * take a change, beginUpdate() and, outside a transaction, setDirty() set the SpareMark instead.
 * takeOverUnnoted() later turns that mark into kDirty for all rows.
 */
#include "db/models/SyncState.h"

#include <limits>

#include "db/models/SpareMark.h"
#include "db/user/KorvelDatabase.h"
#include "db/user/TableSyncState.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

using korveldb::TableSyncState;

namespace {

// Updates that begin or end meanwhile are still counted from here.
constexpr int kDirty = std::numeric_limits<int>::max() / 2;

litesql::DataSource<TableSyncState> stateOf(const char* table) {
    return litesql::select<TableSyncState>(TableSyncState::TableName == table);
}

std::optional<TableSyncState> readState(const char* table) {
    try {
        return stateOf(table).first();
    } catch (const litesql::Except&) {
        // A state that can't be read looks like a missing row, so the table isn't clean and its
        // times and counts are 0.
        return std::nullopt;
    }
}

// Only a table that was once downloaded has a level; without one it counts as dirty.
template <class Change>
void changeLevel(const char* table, const Change& change) {
    if (auto state = stateOf(table).first()) {
        state->state = change(state->state);
        state->update();
    }
}

template <class Change>
bool tryToChangeLevel(const char* table, const Change& change) {
    try {
        changeLevel(table, change);
        return true;
    } catch (const litesql::Except& error) {
        logMessage(LogLevel::Error, "SyncState", "%s: %s", table, error.what());
        return false;
    }
}

}  // namespace

bool SyncState::beginUpdate() const {
    // The comparison adds 1 below the greatest int and 0 at it, so the level can't overflow. A
    // table without a row changes nothing and still gives true.
    if (tryToChangeLevel(
            m_table, [](int level) { return level + (level < std::numeric_limits<int>::max()); })) {
        return true;
    }
    SpareMark::set();
    return false;
}

void SyncState::endUpdate() const {
    // An end without a beginning leaves 0 at 0, and one after setDirty() gives kDirty - 1, which
    // is still dirty. If the change fails, the level stays too high, which errs towards another
    // download.
    tryToChangeLevel(m_table, [](int level) { return level > 0 ? level - 1 : 0; });
}

void SyncState::setDirty() const {
    // As a part of an open transaction it fails together with that.
    const auto toDirty = [](int) { return kDirty; };
    // Here the exception goes on to the owner of the transaction, and the mark stays as it is.
    if (litesql::Transaction::isUnderWay(korveldb::KorvelDatabase::current.get())) {
        changeLevel(m_table, toDirty);
    } else if (!tryToChangeLevel(m_table, toDirty)) {
        SpareMark::set();
    }
}

bool SyncState::isClean() const {
    const auto state = readState(m_table);
    return state && state->state == 0;
}

int SyncState::getOpenUpdates() const {
    const auto state = readState(m_table);
    return state ? state->state.value() : 0;
}

int64_t SyncState::getLastSyncTimestamp() const {
    const auto state = readState(m_table);
    return state ? state->lastSyncTimestamp->timeStamp() : 0;
}

std::string SyncState::getLastSyncAppVersion() const {
    const auto state = readState(m_table);
    return state ? state->lastSyncAppVersion.value() : "";
}

void SyncState::setLastSyncTimestamp(int64_t time, int openUpdates) const {
    // The one place that creates the row. With openUpdates at 2 the table becomes clean only after
    // two calls of endUpdate().
    auto state = stateOf(m_table).firstOrNew();
    state.tableName = m_table;
    state.lastSyncTimestamp = time;
    state.lastSyncAppVersion = KorvelCommon::m_application_version;
    state.state = openUpdates;
    state.update();
}

void SyncState::takeOverUnnoted() {
    // Without a mark there is only its byte to provide, so that set() can later overwrite it in
    // place.
    if (!SpareMark::isSet()) {
        SpareMark::takePlace();
        return;
    }
    try {
        litesql::Transaction together(korveldb::KorvelDatabase::current.get());
        for (TableSyncState& state : litesql::select<TableSyncState>().all()) {
            state.state = kDirty;
            state.update();
        }
        // The mark goes only after the commit. If the app stops between the two, the next call
        // repeats the work, which does no harm because the level is set and not added to.
        together.commit();
        SpareMark::clear();
    } catch (const litesql::Except& error) {
        logMessage(LogLevel::Error, "SyncState", "%s", error.what());
    }
}
