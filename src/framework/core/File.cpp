/*
 * Gives regular files and assets packed in the application one stream interface. Opening tries the
 * file system first and falls back to the asset manager only for modes that read. Afterwards
 * either m_asset or the descriptor carries the bytes, and reading, seeking and measuring branch on
 * whether m_asset is set.
 */
#include "framework/core/File.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>

#include "framework/core/AndroidContext.h"
#include "kits/AssetManager.h"

namespace lussetBase::IO {

namespace {

int openFlags(uint32_t mode) {
    int flags = O_CLOEXEC;
    // READ_WRITE is tested before WRITE and wins when both match; a mode with neither opens
    // read-only.
    flags |= mode & FILE_MODE_READ_WRITE ? O_RDWR : mode & FILE_MODE_WRITE ? O_WRONLY : O_RDONLY;
    flags |= mode & FILE_MODE_CREATE ? O_CREAT : 0;
    flags |= mode & FILE_MODE_TRUNCATE ? O_TRUNC : 0;
    flags |= mode & FILE_MODE_APPEND ? O_APPEND : 0;
    return flags;
}

}  // namespace

std::unique_ptr<File> File::open(const std::string& path, uint32_t mode) {
    std::unique_ptr<File> file(new File);
    file->m_path = path;
    if (file->openFile(mode) || ((mode & FILE_MODE_READ) && file->openAsset(mode))) {
        return file;
    }
    return nullptr;
}

File::~File() {
    if (m_asset) {
        AAsset_close(m_asset);
    }
    if (m_descriptor.file >= 0) {
        ::close(m_descriptor.file);
    }
}

bool File::openFile(uint32_t mode) {
    m_descriptor.file = ::open(m_path.c_str(), openFlags(mode), 0666);
    // Set even when the open failed, because openAsset looks at it next.
    m_hasDescriptor = mode & FILE_MODE_DESCRIPTOR;
    if (m_hasDescriptor && m_descriptor.file >= 0) {
        m_descriptor.length = getLength();
    }
    return m_descriptor.file >= 0;
}

bool File::openAsset(uint32_t mode) {
    AAssetManager* const manager = LT_android_get_context()->assetManager;
    m_asset = AAssetManager_open(manager, m_path.c_str(), AASSET_MODE_RANDOM);
    if (m_asset && m_hasDescriptor) {
        // The descriptor comes with the asset's start and length inside the package. A compressed
        // asset has no such range: the result is negative and the open fails.
        m_descriptor.file =
            AAsset_openFileDescriptor64(m_asset, &m_descriptor.start, &m_descriptor.length);
        AAsset_close(m_asset);
        m_asset = nullptr;
    }
    return m_asset || m_descriptor.file >= 0;
}

int64_t File::read(void* destination, size_t size) {
    if (m_asset) {
        return AAsset_read(m_asset, destination, size);
    }
    ssize_t count;
    do {
        count = ::read(m_descriptor.file, destination, size);
    } while (count < 0 && errno == EINTR);
    return count;
}

int64_t File::write(const void* source, size_t size) {
    auto* bytes = static_cast<const char*>(source);
    // One call may take only part of the bytes: if 60 of 100 are taken, the next round writes the
    // remaining 40.
    for (size_t rest = size; rest > 0;) {
        const ssize_t count = ::write(m_descriptor.file, bytes, rest);
        if (count < 0 && errno == EINTR) {
            continue;
        }
        if (count <= 0) {
            return -1;
        }
        bytes += count;
        rest -= static_cast<size_t>(count);
    }
    return m_asset ? -1 : static_cast<int64_t>(size);
}

int64_t File::seek(int64_t offset, tagSEEK_ORIGIN origin) {
    static constexpr int kOrigins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    // Offsets from the end count backwards: 10 in a file of 100 bytes lands at 90. The origin
    // indexes kOrigins, so its order must follow the enumerators' values.
    offset = origin == SEEK_FROM_END ? -offset : offset;
    return m_asset ? AAsset_seek64(m_asset, offset, kOrigins[origin])
                   : ::lseek(m_descriptor.file, offset, kOrigins[origin]);
}

int64_t File::getPosition() {
    return m_asset ? AAsset_getLength64(m_asset) - AAsset_getRemainingLength64(m_asset)
                   : ::lseek(m_descriptor.file, 0, SEEK_CUR);
}

int64_t File::getLength() {
    if (m_asset) {
        return AAsset_getLength64(m_asset);
    }
    // Measuring moves to the end, so the position is put back for the next read.
    const int64_t position = getPosition();
    const int64_t length = seek(0, SEEK_FROM_END);
    seek(position, SEEK_FROM_START);
    return length;
}

}  // namespace lussetBase::IO
