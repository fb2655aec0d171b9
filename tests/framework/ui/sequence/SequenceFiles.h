/*
 * Builds little-endian binary files for the sequence tests. link() reserves four zero bytes and
 * returns their offset, and leadHere() later writes the current end of the file into them. Texts
 * get such a place at once, while their characters are gathered until finish() lays them down.
 */
#pragma once

#include <bit>
#include <string>
#include <vector>

#include "framework/core/ByteOrder.h"

// A file whose places are filled in once what they lead to is there.
class LinkedFile {
public:
    LinkedFile& u16(int value) {
        appendLittleEndian(m_bytes, static_cast<uint16_t>(value));
        return *this;
    }
    LinkedFile& u32(uint32_t value) {
        appendLittleEndian(m_bytes, value);
        return *this;
    }
    LinkedFile& f32(float value) { return u32(std::bit_cast<uint32_t>(value)); }
    LinkedFile& text(const std::string& text) {
        m_links.emplace_back(m_bytes.size(), text);
        return u32(0);
    }
    // Leaves room for a place; lead() fills it in.
    size_t link() {
        u32(0);
        return m_bytes.size() - 4;
    }
    void lead(size_t link, size_t to) {
        std::string place;
        appendLittleEndian(place, static_cast<uint32_t>(to));
        m_bytes.replace(link, 4, place);
    }
    void leadHere(size_t link) { lead(link, m_bytes.size()); }
    size_t size() const { return m_bytes.size(); }

    // Call it once: it appends to the same bytes, so a second call would add the zero-ended texts
    // again and move their links.
    std::string finish() {
        for (const auto& [link, text] : m_links) {
            leadHere(link);
            m_bytes += text + '\0';
        }
        return m_bytes;
    }

private:
    std::string m_bytes;
    std::vector<std::pair<size_t, std::string>> m_links;
};
