#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace litesql {

enum class Kind : uint8_t { Class, Boolean, Integer, BigInteger, Unsigned, Double, Text, Time };

// A column of a table, and where its value lies in a record.
struct Column {
    const char* name;
    Kind kind;
    uint16_t offset;
};

struct Table {
    const char* type;  // the class of its records, which every row names
    const char* name;
    const char* columnNames;  // joined by ","
    std::span<const Column> columns;
    const char* insertion;  // the statement for a new row
};

}  // namespace litesql
