#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/archive/NtyFormat.h"
#include "framework/core/SafeFile.h"

namespace lussetBase::Data {

namespace LT159 {
class LussetKey;
}

// Writes a resource archive. The file is there with commit(), whole, or not at all.
class NtyWriter {
public:
    explicit NtyWriter(const std::string& path) : m_file(path) {}

    // Packs one entry, deflated where that makes it smaller. False when the file can't be written
    // or would grow beyond 4 GB, when the name is empty or too long, or without a key for the
    // cipher.
    bool add(std::string_view name, std::string_view contents, bool isDeflated = false,
             NTY_CIPHER cipher = NTY_CIPHER_NONE, const LT159::LussetKey* key = nullptr);
    bool commit();

private:
    struct Entry;

    bool writeSegment(Entry& entry);
    bool writeTables(uint32_t next);

    SafeFile m_file;
    // The last segment's tables wait here, since they tell where the next ones lie.
    std::string m_tables;
    size_t m_linkPosition = 0;
    bool m_isFailed = false;
};

}  // namespace lussetBase::Data
