#pragma once

#include <string>

#include "db/user/KorvelDatabase.h"

// A table of the player's data that can't be read for as long as this lives.
class UnreadableTable {
public:
    explicit UnreadableTable(const std::string& name) : m_name(name) { rename(m_name, kAway); }
    ~UnreadableTable() { rename(kAway, m_name); }
    UnreadableTable(const UnreadableTable&) = delete;
    UnreadableTable& operator=(const UnreadableTable&) = delete;

private:
    static constexpr const char* kAway = "away";

    static void rename(const std::string& from, const std::string& to) {
        korveldb::KorvelDatabase::current->execute("ALTER TABLE " + from + " RENAME TO " + to);
    }

    const std::string m_name;
};

// For good: it begins in the middle of another one, as in a file with a damaged page.
inline void damageTable(const std::string& name) {
    auto& database = *korveldb::KorvelDatabase::current;
    database.execute("PRAGMA writable_schema = ON");
    database.execute(
        "UPDATE sqlite_master SET rootpage = (SELECT rootpage FROM sqlite_master WHERE type = "
        "'index') WHERE name = '" +
        name + "'");
    database.execute("PRAGMA writable_schema = RESET");
}
