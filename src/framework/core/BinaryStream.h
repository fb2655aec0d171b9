#pragma once

#include <string>

#include "framework/core/Stream.h"

namespace lussetBase::IO {

// Bytes in memory as a stream; it grows as it is written.
class BinaryStream final : public Stream {
public:
    BinaryStream() = default;
    explicit BinaryStream(std::string contents) : m_contents(std::move(contents)) {}

    int64_t read(void* destination, size_t size) override;
    // Past the end, what lies between is filled with zeros.
    int64_t write(const void* source, size_t size) override;
    int64_t seek(int64_t offset, tagSEEK_ORIGIN origin) override {
        return move(&m_position, getLength(), offset, origin);
    }
    int64_t getPosition() override { return m_position; }
    int64_t getLength() override { return static_cast<int64_t>(m_contents.size()); }

    const std::string& contents() const { return m_contents; }
    std::string takeContents() { return std::move(m_contents); }

private:
    std::string m_contents;
    int64_t m_position = 0;
};

}  // namespace lussetBase::IO
