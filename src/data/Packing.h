/*
 * Turns records into Base64 text over msgpack and back. pack and unpack are the ways in; below
 * them the overloads of packValue and unpackValue are chosen by type and call one another down
 * through nested records, lists, maps and pairs. Both directions walk the same Record::fields, so
 * the order of that list is the format: new fields belong at its end. A value of the wrong kind
 * throws at whatever depth it lies, and unpack turns that into an empty result.
 */
#pragma once

#include <map>
#include <msgpack.hpp>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "data/FieldLists.h"
#include "framework/core/Base64.h"

// Records as the phone keeps them: each is an array of its fields in the order of its list, as
// text.

using Packer = msgpack::packer<msgpack::sbuffer>;

template <class Value>
requires std::is_arithmetic_v<Value>
void packValue(Packer& packer, Value value) {
    packer.pack(value);
}

// Only the number is kept, so renumbering an enum changes what existing saves mean.
template <class Value>
requires std::is_enum_v<Value>
void packValue(Packer& packer, Value value) {
    packer.pack(static_cast<std::underlying_type_t<Value>>(value));
}

// Older saves know no other kind of text.
inline void packValue(Packer& packer, const std::string& value) {
    packer.pack_v4raw(static_cast<uint32_t>(value.size()));
    packer.pack_v4raw_body(value.data(), static_cast<uint32_t>(value.size()));
}

// Declared ahead because the containers nest in one another: a map of lists needs the overload for
// lists, which is defined after it, and lookup through the arguments alone wouldn't find it for
// standard types.
template <IsRecord Record>
void packValue(Packer& packer, const Record& record);
template <class Value>
void packValue(Packer& packer, const std::vector<Value>& list);
template <class Key, class Value, class Order>
void packValue(Packer& packer, const std::map<Key, Value, Order>& values);

template <class First, class Second>
void packValue(Packer& packer, const std::pair<First, Second>& value) {
    // A pair is an array of exactly two, which its unpackValue insists on.
    packer.pack_array(2);
    packValue(packer, value.first);
    packValue(packer, value.second);
}

template <class Key, class Value, class Order>
void packValue(Packer& packer, const std::map<Key, Value, Order>& values) {
    packer.pack_map(static_cast<uint32_t>(values.size()));
    // Entries are written in the order of the map's own comparison, so the same content gives the
    // same text.
    for (const auto& [key, value] : values) {
        packValue(packer, key);
        packValue(packer, value);
    }
}

template <class Value>
void packValue(Packer& packer, const std::vector<Value>& list) {
    packer.pack_array(static_cast<uint32_t>(list.size()));
    for (const Value& value : list) {
        packValue(packer, value);
    }
}

template <IsRecord Record>
void packValue(Packer& packer, const Record& record) {
    // The array's length is written ahead of its items, so a first walk only counts. Each call
    // counts once, however many arguments follow the value; both walks have to make the same
    // calls, or the length would not match the items.
    uint32_t count = 0;
    Record::fields(record, [&count](const auto&...) { ++count; });
    packer.pack_array(count);
    Record::fields(record,
                   [&packer](const auto& value, const auto&...) { packValue(packer, value); });
}

// These throw when a value is of the wrong kind.
template <class Value>
requires std::is_arithmetic_v<Value>
void unpackValue(const msgpack::object& packed, Value& value) {
    // A number that doesn't fit throws too, such as 300 for an 8-bit field.
    packed.convert(value);
}

template <class Value>
requires std::is_enum_v<Value>
void unpackValue(const msgpack::object& packed, Value& value) {
    value = static_cast<Value>(packed.as<std::underlying_type_t<Value>>());
}

inline void unpackValue(const msgpack::object& packed, std::string& value) {
    // Copies the text, which has to outlive the unpacked object.
    packed.convert(value);
}

template <IsRecord Record>
void unpackValue(const msgpack::object& packed, Record& record);
template <class Value>
void unpackValue(const msgpack::object& packed, std::vector<Value>& list);
template <class Key, class Value, class Order>
void unpackValue(const msgpack::object& packed, std::map<Key, Value, Order>& values);

// The span only views the unpacked object's memory, so it must not be kept beyond that object.
inline std::span<const msgpack::object> packedItems(const msgpack::object& packed) {
    if (packed.type != msgpack::type::ARRAY) {
        throw msgpack::type_error();
    }
    return {packed.via.array.ptr, packed.via.array.size};
}

template <class First, class Second>
void unpackValue(const msgpack::object& packed, std::pair<First, Second>& value) {
    const auto items = packedItems(packed);
    if (items.size() != 2) {
        throw msgpack::type_error();
    }
    unpackValue(items[0], value.first);
    unpackValue(items[1], value.second);
}

template <class Value>
void unpackValue(const msgpack::object& packed, std::vector<Value>& list) {
    // The old content is replaced, not added to. If an item throws, the list stays half filled,
    // which doesn't matter to unpack because it drops the whole record.
    list.clear();
    for (const msgpack::object& item : packedItems(packed)) {
        // A fresh value for each item: a record that is short of fields then keeps its defaults
        // instead of taking over the previous item's.
        Value value{};
        unpackValue(item, value);
        list.push_back(std::move(value));
    }
}

template <class Key, class Value, class Order>
void unpackValue(const msgpack::object& packed, std::map<Key, Value, Order>& values) {
    if (packed.type != msgpack::type::MAP) {
        throw msgpack::type_error();
    }
    values.clear();
    for (const auto& item : std::span(packed.via.map.ptr, packed.via.map.size)) {
        Key key{};
        unpackValue(item.key, key);
        // A key that comes twice fills the same entry again, so the later number or text wins.
        unpackValue(item.val, values[key]);
    }
}

// Fields that an older save lacks at its end keep their values.
template <IsRecord Record>
void unpackValue(const msgpack::object& packed, Record& record) {
    const auto items = packedItems(packed);
    // Counts the places in the array, not the fields that are read. With two items for three
    // fields, the first two are filled and the third keeps its value; items beyond the last field
    // are ignored.
    size_t place = 0;
    Record::fields(record, [&](auto& value, const auto&...) {
        // A field that the list passes as const is packed but not read back. Its place still
        // counts, so the fields after it find their own items.
        constexpr bool isUnused = std::is_const_v<std::remove_reference_t<decltype(value)>>;
        if constexpr (!isUnused) {
            if (place < items.size()) {
                unpackValue(items[place], value);
            }
        }
        ++place;
    });
}

template <class Record>
std::string pack(const Record& record) {
    // The buffer holds raw bytes, zeros included; Base64 makes them fit for storing as text.
    msgpack::sbuffer buffer;
    Packer packer(buffer);
    packValue(packer, record);
    return encodeBase64({buffer.data(), buffer.size()});
}

// Nothing for a text that isn't whole or holds something else. What it doesn't tell stays as it was
// in the record.
template <class Record>
std::optional<Record> unpack(const std::string& text, Record record = Record()) {
    const std::string bytes = decodeBase64(text);
    // No list can be longer than the bytes that are there, whatever it claims.
    const size_t most = bytes.size();
    // The first five limits are for arrays, maps, strings, binaries and extensions, the last one
    // for how deep they nest. Going beyond one throws and so ends in an empty result.
    const msgpack::unpack_limit limit(most, most, most, most, most, 100);
    try {
        // The handle that owns the unpacked memory is a temporary and lives just until this
        // statement ends, so unpackValue has to copy all that it takes.
        unpackValue(msgpack::unpack(bytes.data(), bytes.size(), nullptr, nullptr, limit).get(),
                    record);
        // The record is this function's own copy, so a failure halfway leaves the one that the
        // caller passed untouched.
        return record;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}
