#pragma once

#include <cstdint>
#include <memory>
#include <mutex>

#include "framework/core/Stream.h"

namespace lussetBase::Data {

// An open archive, read in pieces by any number of streams and threads.
class ArchiveFile {
public:
    explicit ArchiveFile(std::unique_ptr<IO::Stream> file) : m_file(std::move(file)) {}

    int64_t readAt(int64_t offset, void* destination, size_t size);

private:
    std::mutex m_mutex;
    std::unique_ptr<IO::Stream> m_file;
    int64_t m_position = 0;
};

// The stored bytes of one entry. The padding at their end is read too, since block ciphers need it,
// but it isn't counted in the length.
class ClipStream final : public IO::Stream {
public:
    ClipStream(std::shared_ptr<ArchiveFile> file, uint32_t start, uint32_t size, uint32_t padding);

    int64_t read(void* destination, size_t size) override;
    int64_t seek(int64_t offset, IO::tagSEEK_ORIGIN origin) override {
        return move(&m_position, m_size, offset, origin);
    }
    int64_t getPosition() override { return m_position; }
    int64_t getLength() override { return m_size - m_padding; }

private:
    std::shared_ptr<ArchiveFile> m_file;
    int64_t m_start;
    int64_t m_size;
    int64_t m_padding;
    int64_t m_position = 0;
};

}  // namespace lussetBase::Data
