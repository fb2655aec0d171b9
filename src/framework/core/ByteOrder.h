#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>

// Numbers in files and messages, whatever the processor's own order.

template <std::unsigned_integral T>
T readBigEndian(const void* bytes) {
    auto* from = static_cast<const uint8_t*>(bytes);
    T value = 0;
    for (size_t i = 0; i < sizeof(T); ++i) {
        value = static_cast<T>(uint64_t{value} << 8 | from[i]);
    }
    return value;
}

template <std::unsigned_integral T>
T readLittleEndian(const void* bytes) {
    auto* from = static_cast<const uint8_t*>(bytes);
    T value = 0;
    for (size_t i = 0; i < sizeof(T); ++i) {
        value = static_cast<T>(value | uint64_t{from[i]} << (8 * i));
    }
    return value;
}

template <std::unsigned_integral T>
void appendBigEndian(std::string& bytes, T value) {
    for (size_t i = sizeof(T); i-- > 0;) {
        bytes += static_cast<char>(value >> (8 * i));
    }
}

template <std::unsigned_integral T>
void appendLittleEndian(std::string& bytes, T value) {
    for (size_t i = 0; i < sizeof(T); ++i) {
        bytes += static_cast<char>(value >> (8 * i));
    }
}
