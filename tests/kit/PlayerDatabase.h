#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "tests/kit/DeviceStorage.h"

// A device with an empty database of the player and empty key-value stores. It closes the databases
// that were opened with it.
class PlayerDatabase {
public:
    PlayerDatabase();
    ~PlayerDatabase();

    template <class Database>
    void open(const std::string& name) {
        Database::current =
            std::make_unique<Database>("sqlite3", "database=" + m_storage.path(name));
        Database::current->execute("PRAGMA synchronous = OFF");  // no test cuts the power
        Database::current->create();
        m_close.emplace_back([] { Database::current.reset(); });
    }

    const DeviceStorage& storage() const { return m_storage; }

private:
    const std::string m_keyBefore;
    DeviceStorage m_storage;
    std::vector<std::function<void()>> m_close;
};
