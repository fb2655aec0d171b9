/*
 * Opens a resource archive together with its patches and looks up titles in the newest patch first
 * and in the archive last. attach opens the archive, refreshes its side files and loads the
 * patches listed in the patch index. addPatch copies a new one in, records it in that index and
 * only then shows it to lookups. m_patchMutex lets one patch be added at a time, while m_mutex is
 * held just long enough to copy or replace the list.
 */
#include "framework/archive/NtyManager.h"

#include <algorithm>

#include "framework/archive/NtyFormat.h"
#include "framework/archive/NtyPoolCommon.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/Log.h"
#include "framework/core/Path.h"
#include "framework/core/SafeFile.h"

using lussetBase::Data::NtyReader;
using lussetBase::Data::LT159::LussetKey;

namespace lussetBase::util::GNP {

namespace {

// A zero and the number of patches, both big-endian with 4 bytes.
constexpr size_t kPatchIndexHeader = 8;
// The little-endian id and the padded identity, 44 bytes together, so an index of two patches has
// 96 bytes.
constexpr size_t kPatchRecord = 8 + NTY_IDENTITY_LENGTH;

// Empty when there is no such file or it can't be read whole.
std::string readFile(const std::string& path) {
    const auto file = IO::File::open(path, FILE_MODE_READ);
    return file ? IO::readWhole(*file).value_or("") : "";
}

// For what can be done without, and is made again with the next attaching.
void writeSideFile(const std::string& path, const std::string& contents) {
    if (!writeFileSafely(path, contents, SafeFile::Kind::Remade)) {
        logMessage(LogLevel::Warning, "NtyManager", "can't write %s", path.c_str());
    }
}

// With the archive's burst index, which is written here when it is missing or no longer fits.
std::shared_ptr<const NtyReader> openReader(const std::string& path, const std::string& indexPath) {
    std::string index = readFile(indexPath);
    // Remembers whether the index came from the side file. A packaged one is used for this
    // opening, but a side file is still written below.
    const bool isStored = !index.empty();
    if (!isStored) {
        index = readFile(IO::Path::getFileName(indexPath));  // one may be packaged
    }
    auto reader = std::make_shared<NtyReader>();
    if (!reader->open(path, index)) {
        return nullptr;
    }
    // An archive with a single entry gets no index. Otherwise one is written unless the stored one
    // was there and the reader could use it.
    if (reader->segments().size() > 1 && !(isStored && reader->isFromBurstIndex())) {
        const std::string fresh = reader->createNettyBurstIndex();
        if (!fresh.empty()) {
            writeSideFile(indexPath, fresh);
        }
    }
    return reader;
}

void stampIdentity(const std::string& path, const std::string& identity) {
    if (!identity.empty() && readFile(path) != identity) {
        writeSideFile(path, identity);
    }
}

// Records have a fixed size, so a shorter identity is filled up with zero bytes and a longer one
// is cut.
std::string paddedIdentity(const NtyReader& reader) {
    std::string identity = reader.identity();
    identity.resize(NTY_IDENTITY_LENGTH, '\0');
    return identity;
}

// Callers give ids with their bytes in the reverse order of the one files are named by.
uint64_t reversed(uint64_t id) {
    // Swapping twice gives the id back, so this serves both directions. Id 1 becomes
    // 72057594037927936, which is 1 in the top byte.
    return __builtin_bswap64(id);
}

int32_t copyFile(const std::string& source, const std::string& target) {
    const auto in = IO::File::open(source, FILE_MODE_READ);
    if (!in) {
        return GNP_CANNOT_OPEN;
    }
    SafeFile out(target);
    const bool isCopied =
        IO::readPieces(*in, [&out](std::string_view piece) { return out.write(piece); });
    return isCopied && out.commit() ? LT_SUCCESS : GNP_CANNOT_WRITE;
}

}  // namespace

// Keeps a copy of the key, so the caller's may go away.
NtyManager::NtyManager(std::string path, const LussetKey* key)
    : m_path(std::move(path)),
      m_name(IO::Path::getFileName(m_path)),
      m_key(key ? std::make_unique<const LussetKey>(*key) : nullptr) {}

std::shared_ptr<NtyManager> NtyManager::attach(const std::string& path, const LussetKey* key,
                                               int32_t* code) {
    std::shared_ptr<NtyManager> volume(new NtyManager(path, key));
    volume->m_reader = openReader(path, NtyPoolCommon::sideFile(path, BURST_INDEX_ENDING));
    if (!volume->m_reader) {
        *code = GNP_BAD_ARCHIVE;
        return nullptr;
    }
    stampIdentity(NtyPoolCommon::sideFile(path, IDENTITY_STAMP_ENDING),
                  volume->m_reader->identity());
    // Fills the list without the lock, as no other thread knows the volume yet.
    volume->loadPatches();
    *code = LT_SUCCESS;
    return volume;
}

// Searches a snapshot of the readers without holding the lock. The returned pointer keeps its
// reader alive even if the list changes afterwards.
std::shared_ptr<const NtyReader> NtyManager::find(std::string_view title, uint32_t* index) const {
    for (auto& reader : readers()) {
        if (reader->findSegmentByTitle(title, index) == LT_SUCCESS) {
            return std::move(reader);
        }
    }
    return nullptr;
}

std::vector<std::shared_ptr<const NtyReader>> NtyManager::readers() const {
    std::lock_guard lock(m_mutex);
    std::vector<std::shared_ptr<const NtyReader>> readers;
    for (const Patch& patch : m_patches) {
        readers.push_back(patch.reader);
    }
    // Comes last so that an entry of the same title in a patch wins.
    readers.push_back(m_reader);
    return readers;
}

// Fills ids up to eight digits and leaves longer ones whole: 42 gives 00000042.assets.
std::string NtyManager::patchPath(uint64_t id) const {
    const std::string digits = std::to_string(id);
    return NtyPoolCommon::sideFile(m_path, PATCH_FOLDER_ENDING) + '/' +
           (digits.size() < 8 ? std::string(8 - digits.size(), '0') : "") + digits + ".assets";
}

// Works on a copy of the list, so lookups go on with the old one during the slow copying and
// opening, and a failure leaves them unaffected. An id that is already there counts as success,
// without looking at the file.
int32_t NtyManager::addPatch(const std::string& path, uint64_t id) {
    std::lock_guard adding(m_patchMutex);
    std::vector<Patch> patches;
    {
        std::lock_guard lock(m_mutex);
        patches = m_patches;
    }
    const uint64_t fileId = reversed(id);
    if (std::any_of(patches.begin(), patches.end(),
                    [&](const Patch& patch) { return patch.id == fileId; })) {
        return LT_SUCCESS;
    }
    const IO::Directory& directory = *IO::Directory::getIMP();
    const std::string target = patchPath(fileId);
    directory.createDirectory(NtyPoolCommon::sideFile(m_path, PATCH_FOLDER_ENDING));
    int32_t code = copyFile(path, target);
    if (code == LT_SUCCESS) {
        auto reader = openReader(target, target + BURST_INDEX_ENDING);
        // The newest goes to the front, which decides both the search order and lastPatchId.
        patches.insert(patches.begin(), {fileId, reader});
        // writePatchIndex reads the identity from each reader, so a null one must not get there.
        code = reader ? writePatchIndex(patches) : LT_FAILURE;
    }
    if (code < 0) {
        directory.remove(target);
        directory.remove(target + BURST_INDEX_ENDING);
        return code;
    }
    {
        // Comes after the index is written, so a patch that lookups can see is also listed for the
        // next run.
        std::lock_guard lock(m_mutex);
        m_patches = std::move(patches);
    }
    // A source in the cache folder was only a temporary file; elsewhere it is left alone.
    if (path.starts_with(directory.getCachePath())) {
        directory.remove(path);
    }
    return LT_SUCCESS;
}

// Answers in the byte order of the callers, and 0 when there are no patches.
uint64_t NtyManager::lastPatchId() const {
    std::lock_guard lock(m_mutex);
    return m_patches.empty() ? 0 : reversed(m_patches.front().id);
}

void NtyManager::loadPatches() {
    const std::string index = readFile(NtyPoolCommon::sideFile(m_path, PATCH_INDEX_ENDING));
    // An index that is too short or doesn't start with 0 is ignored, and the patch files stay
    // where they are.
    if (index.size() < kPatchIndexHeader || readBigEndian<uint32_t>(index.data()) != 0) {
        return;
    }
    const auto count = readBigEndian<uint32_t>(&index[4]);
    // The check above keeps the subtraction from wrapping, and the 64-bit product holds even the
    // largest count.
    if (index.size() - kPatchIndexHeader < uint64_t{count} * kPatchRecord) {
        return;
    }
    const IO::Directory& directory = *IO::Directory::getIMP();
    for (uint32_t i = 0; i < count; ++i) {
        const char* record = &index[kPatchIndexHeader + i * kPatchRecord];
        // Stored in the order that files are named by, so it goes to patchPath without reversing.
        const auto id = readLittleEndian<uint64_t>(record);
        const std::string path = patchPath(id);
        auto reader = openReader(path, path + BURST_INDEX_ENDING);
        // The identity shows whether the file is still the one that was recorded. If it differs or
        // can't be opened, the patch is dropped along with its files.
        if (reader && paddedIdentity(*reader).compare(0, NTY_IDENTITY_LENGTH, record + 8,
                                                      NTY_IDENTITY_LENGTH) == 0) {
            // Records are written newest first, so appending keeps that order.
            m_patches.push_back({id, std::move(reader)});
        } else {
            directory.remove(path);
            directory.remove(path + BURST_INDEX_ENDING);
        }
    }
    if (m_patches.size() < count) {
        // Takes dropped patches out of the index. Should writing fail, the next attach meets the
        // same records and drops them again.
        writePatchIndex(m_patches);
    }
}

// Takes no lock and uses the list it is given, since addPatch has to record the new list before
// m_patches holds it.
int32_t NtyManager::writePatchIndex(const std::vector<Patch>& patches) const {
    std::string index;
    appendBigEndian(index, uint32_t{0});
    appendBigEndian(index, static_cast<uint32_t>(patches.size()));
    for (const Patch& patch : patches) {
        appendLittleEndian(index, patch.id);
        index += paddedIdentity(*patch.reader);
    }
    return writeFileSafely(NtyPoolCommon::sideFile(m_path, PATCH_INDEX_ENDING), index)
               ? LT_SUCCESS
               : GNP_CANNOT_WRITE;
}

}  // namespace lussetBase::util::GNP
