#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <set>
#include <string>

// The two key-value stores: the main one among the documents, the alternate one in the cache
// folder.
enum class Store { Main, Alternate };
// Whether a write waits until it is on the disk, where a device that stops can't undo it any more.
enum class Write { Now, Later };

// Texts by their keys. A missing one reads as empty; false when the store can't be read. A damaged
// one is repaired first.
bool readStore(Store store, std::map<std::string, std::string>& values);
// The same in the alternate store, for what must not count as missing: when it can't be read, a
// litesql::Except leads to whoever deals with those of the tables.
void readRecord(std::map<std::string, std::string>& values);
// All or nothing. False when the store can't be written; it keeps what it had.
bool writeStore(Store store, const std::map<std::string, std::string>& values, Write write);
void removeFromStore(Store store, const std::set<std::string>& keys);

std::string toStored(bool value);
std::string toStored(int64_t value);
inline std::string toStored(int value) {
    return toStored(int64_t{value});
}
inline std::string toStored(const std::string& value) {
    return value;
}
// The fallback for a text that is empty or no number.
template <class T>
T fromStored(const std::string& text, const T& fallback = {});

// A value with a key of its own. It reads as the default while the store has none for it or can't
// be read. Constants of this type are called like functions.
template <class T>
class StoredValue {
public:
    constexpr explicit StoredValue(const char* key, T fallback = {}, Store store = Store::Alternate,
                                   Write write = Write::Now)
        : m_key(key), m_fallback(fallback), m_store(store), m_write(write) {}

    T operator()() const {
        std::map<std::string, std::string> values{{m_key, {}}};
        return readStore(m_store, values) ? fromStored(values[m_key], m_fallback) : m_fallback;
    }
    void set(const T& value) const { writeStore(m_store, {{m_key, toStored(value)}}, m_write); }

private:
    const char* m_key;
    T m_fallback;
    Store m_store;
    Write m_write;
};

// Values of one kind, each with an id at the end of its key.
template <class T>
class StoredValues {
public:
    constexpr explicit StoredValues(const char* keyStart, T fallback = {},
                                    Store store = Store::Alternate, Write write = Write::Now)
        : m_keyStart(keyStart), m_fallback(fallback), m_store(store), m_write(write) {}

    T operator()(int64_t id) const {
        return StoredValue<T>(keyOf(id).c_str(), m_fallback, m_store)();
    }
    void set(int64_t id, const T& value) const {
        StoredValue<T>(keyOf(id).c_str(), m_fallback, m_store, m_write).set(value);
    }

private:
    std::string keyOf(int64_t id) const { return m_keyStart + std::to_string(id); }

    const char* m_keyStart;
    T m_fallback;
    Store m_store;
    Write m_write;
};

// The writing side, called like a function too; a flag without an argument is set.
template <class T>
class StoredUpdate {
public:
    constexpr explicit StoredUpdate(const StoredValue<T>& value) : m_value(value) {}

    void operator()(const T& value) const { m_value.set(value); }
    void operator()() const requires std::same_as<T, bool> { m_value.set(true); }

private:
    StoredValue<T> m_value;
};

template <class T>
class StoredUpdates {
public:
    constexpr explicit StoredUpdates(const StoredValues<T>& values) : m_values(values) {}

    void operator()(int64_t id, const T& value) const { m_values.set(id, value); }

private:
    StoredValues<T> m_values;
};
