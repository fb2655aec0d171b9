#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "framework/json/JsonTree.h"

// Reads the members of an object that the server sent. One that is missing or of another type gives
// the fallback.
class ServerObject {
public:
    explicit ServerObject(yajl_val value);

    // Null when it is missing.
    yajl_val member(const char* name) const;
    bool has(const char* name) const { return member(name); }
    bool isNull(const char* name) const { return YAJL_IS_NULL(member(name)); }

    int64_t integer(const char* name, int64_t fallback = 0) const;
    // An id from the whole unsigned range.
    uint64_t id(const char* name) const;
    bool flag(const char* name, bool fallback = false) const;
    std::string text(const char* name, const std::string& fallback = {}) const;
    // From a text; without one the unset time.
    int64_t time(const char* name) const;
    // An array or object as JSON text.
    std::string json(const char* name) const;
    ServerObject object(const char* name) const { return ServerObject(member(name)); }
    std::span<const yajl_val> items(const char* name) const;

private:
    yajl_val m_value;
    // Members mostly come in the order in which they are asked for, so the search goes on from
    // here.
    mutable size_t m_next = 0;
};
