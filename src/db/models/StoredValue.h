#pragma once

#include <cstdint>
#include <map>
#include <string>

// The two key-value stores: the main one among the documents, the alternate one in the cache
// folder.
enum class Store { Main, Alternate };
// Whether a write waits until it is on the disk, which a stopped device can't undo any more.
enum class Write { Now, Later };

// Texts by their keys. A missing one reads as empty; false when the store can't be read.
bool readStore(Store store, std::map<std::string, std::string>& values);
// All or nothing. A store that can't be written keeps what it had.
void writeStore(Store store, const std::map<std::string, std::string>& values, Write write);

std::string toStored(bool value);
std::string toStored(int64_t value);
inline std::string toStored(int value) {
    return toStored(int64_t{value});
}
inline std::string toStored(const std::string& value) {
    return value;
}
// Numbers are read up to their first other character; without digits they are 0.
template <class T>
T fromStored(const std::string& text);

// A value with a key of its own. It reads as the default while the store has none for it or can't
// be read.
template <class T>
class StoredValue {
public:
    StoredValue(std::string key, T fallback = {}, Store store = Store::Alternate,
                Write write = Write::Now)
        : m_key(std::move(key)), m_fallback(fallback), m_store(store), m_write(write) {}

    T get() const {
        std::map<std::string, std::string> values{{m_key, {}}};
        return readStore(m_store, values) && !values[m_key].empty() ? fromStored<T>(values[m_key])
                                                                    : m_fallback;
    }
    void set(const T& value) const { writeStore(m_store, {{m_key, toStored(value)}}, m_write); }

private:
    std::string m_key;
    T m_fallback;
    Store m_store;
    Write m_write;
};
