#pragma once

#include <cstdint>
#include <string>

#include "litesql/Persistent.h"

// How far a table can be trusted that mirrors the player's data on the server. A request that
// changes such data stands between beginUpdate() and endUpdate(); what is left open, by a crash or
// a reply that never came, makes the table dirty until its next complete download.
class SyncState {
public:
    explicit SyncState(const litesql::Table& table) : m_table(table.name) {}

    // False on a full disk: what the request brings could get lost.
    bool beginUpdate() const;
    void endUpdate() const;
    void setDirty() const;
    bool isClean() const;
    // How many updates are open. A table that was never downloaded has none.
    int getOpenUpdates() const;

    // Of the last complete download: 0 and an empty text when there was none.
    int64_t getLastSyncTimestamp() const;
    std::string getLastSyncAppVersion() const;
    // Marks the end of a complete download, which may not know of the last updates.
    void setLastSyncTimestamp(int64_t time, int openUpdates = 0) const;

    // Makes all tables dirty if an update began that a table on a full disk couldn't note.
    static void takeOverUnnoted();

private:
    const char* m_table;
};

// The same as functions of a model.
template <class Record>
class Synchronised {
public:
    static bool beginUpdate() { return SyncState(Record::table__).beginUpdate(); }
    static void endUpdate() { SyncState(Record::table__).endUpdate(); }
    static void setDirty() { SyncState(Record::table__).setDirty(); }
    static bool isClean() { return SyncState(Record::table__).isClean(); }
    static int getOpenUpdates() { return SyncState(Record::table__).getOpenUpdates(); }
    static int64_t getLastSyncTimestamp() {
        return SyncState(Record::table__).getLastSyncTimestamp();
    }
    static void setLastSyncTimestamp(int64_t time, int openUpdates = 0) {
        SyncState(Record::table__).setLastSyncTimestamp(time, openUpdates);
    }
};
