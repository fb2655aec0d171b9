#include "framework/core/File.h"

#include <unistd.h>

#include "framework/core/AndroidContext.h"
#include "framework/core/LtIo.h"
#include "kits/AssetManager.h"

namespace lussetBase::IO {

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
        LT_io_close(m_descriptor.file);
    }
}

bool File::openFile(uint32_t mode) {
    m_descriptor.file = LT_io_open(m_path.c_str(), mode);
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
        m_descriptor.file =
            AAsset_openFileDescriptor64(m_asset, &m_descriptor.start, &m_descriptor.length);
        AAsset_close(m_asset);
        m_asset = nullptr;
    }
    return m_asset || m_descriptor.file >= 0;
}

int64_t File::read(void* destination, size_t size) {
    if (!m_asset) {
        return LT_io_read(m_descriptor.file, destination, static_cast<int64_t>(size));
    }
    return destination && size > 0 ? AAsset_read(m_asset, destination, size) : -1;
}

int64_t File::write(const void* source, size_t size) {
    return m_asset ? -1 : LT_io_write(m_descriptor.file, source, static_cast<int64_t>(size));
}

int64_t File::seek(int64_t offset, tagSEEK_ORIGIN origin) {
    static constexpr int kOrigins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    return m_asset ? AAsset_seek64(m_asset, offset, kOrigins[origin])
                   : LT_io_seek(m_descriptor.file, offset, kOrigins[origin]);
}

int64_t File::getPosition() {
    return m_asset ? AAsset_getLength64(m_asset) - AAsset_getRemainingLength64(m_asset)
                   : LT_io_tell(m_descriptor.file);
}

int64_t File::getLength() {
    if (m_asset) {
        return AAsset_getLength64(m_asset);
    }
    const int64_t position = getPosition();
    const int64_t length = seek(0, SEEK_FROM_END);
    seek(position, SEEK_FROM_START);
    return length;
}

}  // namespace lussetBase::IO
