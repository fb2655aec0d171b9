/*
 * Writes archive entries out as plain files and remembers which of them are good in this run. The
 * path follows from the archive and the title, so a copy from an earlier run is found again,
 * checked against its checksum and extracted anew only if it fails. initialize has to come first,
 * as it sets the folder that the paths start with. The mutex guards the set of known copies, not
 * the extraction.
 */
#include "framework/archive/NtyCacheManager.h"

#include "framework/archive/Checksums.h"
#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/FileName.h"
#include "framework/core/Path.h"
#include "framework/core/TextFormat.h"

namespace lussetBase::util::GNP {

namespace {

// One folder for each value of the top four bits of the hash.
constexpr int kFolders = 16;
constexpr size_t kLongestEnding = 200;

// The 64-bit FNV-1a hash. It gives the same value in every run, which file names need and
// std::hash doesn't promise.
uint64_t hashOf(std::initializer_list<std::string_view> texts) {
    uint64_t hash = 14695981039346656037u;
    for (std::string_view text : texts) {
        for (char character : text) {
            hash = (hash ^ static_cast<uint8_t>(character)) * 1099511628211u;
        }
    }
    return hash;
}

// Whether a copy that an earlier run has made can still be used.
bool isSound(const std::string& path, const Data::NtyReader::SegmentInfo& segment) {
    // A checksum of 0 counts as unknown, so such a copy is extracted again once in each run.
    return IO::Directory::getIMP()->getType(path) == FILE_KIND_REGULAR &&
           segment.plainChecksum() != 0 &&
           LT_crc_from_file(path, LT_adler32) == segment.plainChecksum();
}

}  // namespace

bool NtyCacheManager::initialize() {
    const IO::Directory& directory = *IO::Directory::getIMP();
    m_folder = IO::Path::combinePathName(directory.getCachePath(), "GNPCACHE");
    directory.createDirectory(m_folder);
    for (int i = 0; i < kFolders; ++i) {
        const std::string folder = m_folder + formatText("/%02X", i);
        directory.createDirectory(folder);
        // Asks for the result instead of relying on the creation, so a folder that already exists
        // is fine too.
        if (directory.getType(folder) != FILE_KIND_DIRECTORY) {
            return false;
        }
    }
    return true;
}

// An archive that replaces another of its name has an identity of its own, so its copies never get
// mixed up with old ones. Names end like the title's last component, since players tell kinds of
// files by it.
std::string NtyCacheManager::pathOf(const Data::NtyReader& reader, uint32_t index) const {
    const std::string& title = reader.segments()[index].name;
    const uint64_t hash = hashOf({reader.path(), "/", reader.identity(), "/", title});
    std::string ending = IO::Path::getFileName(title);
    // The hash alone tells copies apart, so the ending may be dropped.
    if (!isSafeFileName(ending)) {
        ending.clear();
    }
    // Cuts from the front to keep the extension: of 250 characters the last 200 remain.
    ending = ending.substr(ending.size() - std::min(ending.size(), kLongestEnding));
    return m_folder + formatText("/%02X/%016x@", hash >> 60, hash) + ending;
}

int32_t NtyCacheManager::create(const Data::NtyReader& reader, uint32_t index,
                                const Data::LT159::LussetKey* key, std::string* path) {
    *path = find(reader, index);
    // The phone may clear its cache folder at any time.
    if (!path->empty() && IO::Directory::getIMP()->exists(*path)) {
        return LT_SUCCESS;
    }
    std::string copy = pathOf(reader, index);
    // Done without the lock, so that checksums and extraction don't hold up find in other threads.
    if (!isSound(copy, reader.segments()[index])) {
        const int32_t code =
            LTFileDecoder::extractToFile(key, reader, copy, index, SafeFile::Kind::Remade);
        if (code < 0) {
            return code;
        }
    }
    std::lock_guard lock(m_mutex);
    m_copies.insert(copy);
    *path = std::move(copy);
    return LT_SUCCESS;
}

std::string NtyCacheManager::find(const Data::NtyReader& reader, uint32_t index) const {
    std::string path = pathOf(reader, index);
    std::lock_guard lock(m_mutex);
    return m_copies.contains(path) ? path : std::string();
}

void NtyCacheManager::remove(const Data::NtyReader& reader) {
    std::lock_guard lock(m_mutex);
    // Only copies known to this run are deleted; the loop stops early once none are left.
    for (uint32_t i = 0; i < reader.segments().size() && !m_copies.empty(); ++i) {
        const std::string path = pathOf(reader, i);
        if (m_copies.erase(path) > 0) {
            IO::Directory::getIMP()->remove(path);
        }
    }
}

void NtyCacheManager::removeAll() {
    const IO::Directory& directory = *IO::Directory::getIMP();
    std::lock_guard lock(m_mutex);
    m_copies.clear();
    // Goes by the folders and not by the set, so copies from earlier runs are removed as well. The
    // folders stay for the next create.
    for (int i = 0; i < kFolders; ++i) {
        for (const IO::DirectoryItem& item : directory.list(m_folder + formatText("/%02X", i))) {
            if (item.kind == FILE_KIND_REGULAR) {
                directory.remove(item.fullPath);
            }
        }
    }
}

}  // namespace lussetBase::util::GNP
