#pragma once

#include <bit>
#include <cmath>
#include <string>
#include <string_view>

#include "framework/core/ByteOrder.h"

// Reads numbers and texts of a file that lead to each other by their places. Past the end it
// answers zeroes and remembers.
class FileCursor {
public:
    FileCursor(std::string_view file, int64_t place)
        : m_file(file),
          m_place(place < 0 ? file.size() : std::min<size_t>(place, file.size())),
          m_isGood(place >= 0 && size_t(place) <= file.size()) {}

    bool isGood() const { return m_isGood; }

    std::string_view bytes(size_t size) {
        if (size > m_file.size() - m_place) {
            m_isGood = false;
            m_place = m_file.size();
            return {};
        }
        m_place += size;
        return m_file.substr(m_place - size, size);
    }
    uint16_t u16() { return number<uint16_t>(); }
    int16_t s16() { return static_cast<int16_t>(u16()); }
    uint32_t u32() { return number<uint32_t>(); }
    int32_t s32() { return static_cast<int32_t>(u32()); }
    float f32() {
        const float value = std::bit_cast<float>(u32());
        m_isGood &= std::isfinite(value);
        return std::isfinite(value) ? value : 0;
    }
    // The text that a place leads to, up to its zero.
    std::string linkedText() {
        const int32_t place = s32();
        if (place < 0 || size_t(place) >= m_file.size()) {
            m_isGood = false;
            return {};
        }
        const std::string_view rest = m_file.substr(place);
        return std::string(rest.substr(0, rest.find('\0')));
    }

private:
    template <class T>
    T number() {
        const std::string_view found = bytes(sizeof(T));
        return found.empty() ? T() : readLittleEndian<T>(found.data());
    }

    std::string_view m_file;
    size_t m_place;
    bool m_isGood;
};
