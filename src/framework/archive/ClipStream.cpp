/*
 * Lets many streams read their own range of one shared archive file, each with its own position.
 */
#include "framework/archive/ClipStream.h"

#include <algorithm>

namespace lussetBase::Data {

int64_t ArchiveFile::readAt(int64_t offset, void* destination, size_t size) {
    // Seek and read share one lock, or another thread could move the file between them.
    std::lock_guard lock(m_mutex);
    if (offset != m_position) {
        m_position = m_file->seek(offset, IO::SEEK_FROM_START);
        if (m_position != offset) {
            return -1;
        }
    }
    const int64_t count = m_file->read(destination, size);
    // After a failed read the place is unknown; -1 makes the next call seek.
    m_position = count < 0 ? -1 : m_position + count;
    return count;
}

ClipStream::ClipStream(std::shared_ptr<ArchiveFile> file, uint32_t start, uint32_t size,
                       uint32_t padding)
    : m_file(std::move(file)), m_start(start), m_size(size), m_padding(padding) {}

int64_t ClipStream::read(void* destination, size_t size) {
    // Zero also when the position lies past the end.
    const auto left = static_cast<size_t>(std::max<int64_t>(m_size - m_position, 0));
    if (left == 0 || size == 0) {
        return 0;
    }
    const int64_t count = m_file->readAt(m_start + m_position, destination, std::min(size, left));
    m_position += std::max<int64_t>(count, 0);
    return count;
}

}  // namespace lussetBase::Data
