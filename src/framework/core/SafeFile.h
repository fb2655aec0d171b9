#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// Writes a file so that it is there whole or not at all: the contents go to a file beside the
// target, which takes the target's place in commit(). Without a commit nothing remains.
class SafeFile {
public:
    // A file that can be made again at any time need not reach the disk before commit() answers.
    enum class Kind { Kept, Remade };

    explicit SafeFile(std::string target, Kind kind = Kind::Kept);
    ~SafeFile();
    SafeFile(const SafeFile&) = delete;
    SafeFile& operator=(const SafeFile&) = delete;

    // After a failed write every later call fails too.
    bool write(const void* data, size_t size);
    // Lets the disk begin with what was written, so that commit() has less to wait for.
    void beginSync();
    bool write(std::string_view data) { return write(data.data(), data.size()); }

    // What was written so far, to be checked before commit().
    uint64_t size() const { return m_size; }
    uint32_t crc32() const { return m_crc32; }

    [[nodiscard]] bool commit();

private:
    std::string m_target;
    std::string m_temporary;
    Kind m_kind;
    int m_file = -1;
    uint64_t m_size = 0;
    uint32_t m_crc32 = 0;
};

[[nodiscard]] bool writeFileSafely(const std::string& path, std::string_view contents,
                                   SafeFile::Kind kind = SafeFile::Kind::Kept);

// Deletes what killed processes have left half written, in a folder and below. Only while nothing
// is being written there.
void removeLeftovers(const std::string& folder);
