#pragma once

#include <memory>
#include <string>

#include "framework/core/FileMode.h"
#include "framework/core/Stream.h"

struct AAsset;

namespace lussetBase::IO {

// Where a file's bytes lie, for players that read them by themselves.
struct FileDescriptor {
    int file = -1;
    int64_t start = 0;
    int64_t length = 0;
};

// An open file, or a packaged asset when the mode reads and no such file exists.
class File final : public Stream {
public:
    // Null when it can't be opened; the mode is made of FILE_MODE_ bits.
    static std::unique_ptr<File> open(const std::string& path, uint32_t mode);
    ~File() override;

    int64_t read(void* destination, size_t size) override;
    int64_t write(const void* source, size_t size) override;
    int64_t seek(int64_t offset, tagSEEK_ORIGIN origin) override;
    int64_t getPosition() override;
    int64_t getLength() override;

    const std::string& getInternalPathName() const { return m_path; }
    // Null unless it was opened with FILE_MODE_DESCRIPTOR. It stays the file's.
    const FileDescriptor* descriptor() const { return m_hasDescriptor ? &m_descriptor : nullptr; }

private:
    File() = default;
    bool openFile(uint32_t mode);
    bool openAsset(uint32_t mode);

    std::string m_path;
    FileDescriptor m_descriptor;
    AAsset* m_asset = nullptr;
    bool m_hasDescriptor = false;
};

}  // namespace lussetBase::IO
