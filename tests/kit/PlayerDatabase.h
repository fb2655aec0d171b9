#pragma once

#include "tests/kit/DeviceStorage.h"

// A device with an empty database of the player, the other databases closed, and empty key-value
// stores.
class PlayerDatabase {
public:
    PlayerDatabase();
    ~PlayerDatabase();

    template <class Database>
    void open(const std::string& name) {
        Database::current =
            std::make_unique<Database>("sqlite3", "database=" + m_storage.path(name));
        Database::current->create();
    }

private:
    DeviceStorage m_storage;
};
