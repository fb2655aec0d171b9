/*
 * Writes to a temporary file and renames it over the target once it is complete. The descriptor
 * m_file carries the state: it is -1 after a failed open or write and after commit(), and then
 * write() and commit() fail and the destructor has nothing to clean up.
 */
#include "framework/core/SafeFile.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>

#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"

namespace {

// Keeps the length of each piece within the 32-bit count that crc32() takes.
constexpr size_t kLargestPiece = 1 << 30;
// By this ending files are known that were never finished.
constexpr std::string_view kEnding = ".writing";

}  // namespace

SafeFile::SafeFile(std::string target, Kind kind)
    : m_target(std::move(target)), m_temporary(m_target + ".XXXXXX"), m_kind(kind) {
    m_temporary += kEnding;
    // Replaces the six X in place, so m_temporary then holds the real name; the length tells it to
    // leave the ending alone. The file lies beside the target because rename() cannot cross file
    // systems.
    m_file = ::mkostemps(m_temporary.data(), kEnding.size(), O_CLOEXEC);
}

SafeFile::~SafeFile() {
    if (m_file >= 0) {
        ::close(m_file);
        ::unlink(m_temporary.c_str());
    }
}

bool SafeFile::write(const void* data, size_t size) {
    auto* bytes = static_cast<const unsigned char*>(data);
    while (m_file >= 0 && size > 0) {
        const ssize_t written = ::write(m_file, bytes, std::min(size, kLargestPiece));
        if (written < 0 && errno == EINTR) {
            continue;
        }
        if (written <= 0) {
            ::close(m_file);
            ::unlink(m_temporary.c_str());
            m_file = -1;
            break;
        }
        // Counts only the bytes that were taken, so size and checksum stay right after a partial
        // write.
        m_crc32 = static_cast<uint32_t>(::crc32(m_crc32, bytes, static_cast<uInt>(written)));
        m_size += static_cast<uint64_t>(written);
        bytes += written;
        size -= static_cast<size_t>(written);
    }
    return m_file >= 0;
}

void SafeFile::beginSync() {
    // Starts the writing without waiting for it; a length of 0 means up to the end of the file.
    if (m_file >= 0) {
        ::sync_file_range(m_file, 0, 0, SYNC_FILE_RANGE_WRITE);
    }
}

bool SafeFile::commit() {
    if (m_file < 0) {
        return false;
    }
    // The contents must reach the disk before the rename, or a power cut could leave the target's
    // name on an incomplete file.
    const bool isStored = m_kind == Kind::Remade || ::fsync(m_file) == 0;
    const bool isClosed = ::close(m_file) == 0;
    m_file = -1;
    if (isStored && isClosed && std::rename(m_temporary.c_str(), m_target.c_str()) == 0) {
        return true;
    }
    ::unlink(m_temporary.c_str());
    return false;
}

bool writeFileSafely(const std::string& path, std::string_view contents, SafeFile::Kind kind) {
    SafeFile file(path, kind);
    // When write() fails, commit() is not called and the target stays as it was.
    return file.write(contents) && file.commit();
}

void removeLeftovers(const std::string& folder) {
    const lussetBase::IO::Directory& directory = *lussetBase::IO::Directory::getIMP();
    for (const lussetBase::IO::DirectoryItem& item : directory.list(folder)) {
        if (item.kind == FILE_KIND_DIRECTORY) {
            removeLeftovers(item.fullPath);
        } else if (item.name.ends_with(kEnding)) {
            directory.remove(item.fullPath);
        }
    }
}
