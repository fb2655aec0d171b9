#include "framework/database/EncryptingFileLayer.h"

#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <mutex>
#include <new>
#include <numeric>
#include <vector>

#include "framework/archive/CipherTables.h"
#include "framework/archive/LussetKey.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/TextFormat.h"

using lussetBase::Data::LT159::LussetKey;

namespace {

constexpr int kNo = static_cast<int>(0x80000000);

// The start of every file: plain marks, then the file's two tables enciphered.
struct FileHead {
    std::array<char, 4> magic{'I', 'K', 'M', 'N'};
    std::array<uint8_t, 4> version{1, 0, 0, 0};
    std::array<uint8_t, 8> reserved{};
    std::array<ByteTable, 2> tables;
};
static_assert(sizeof(FileHead) == 528);
constexpr sqlite3_int64 kHeadSize = sizeof(FileHead);
constexpr int kTablesSize = 512;

std::mutex g_mutex;
std::shared_ptr<const LussetKey> g_key;
bool g_isRegistered = false;
sqlite3_vfs g_encryptingLayer;
sqlite3_vfs g_plainLayer;

// Held from looking at a file's length until it has its head, so that two connections that create
// a file together don't give it two.
std::mutex g_headMutex;

std::shared_ptr<const LussetKey> registeredKey() {
    std::lock_guard lock(g_mutex);
    return g_isRegistered ? g_key : nullptr;
}

sqlite3_vfs* systemLayer() {
    static sqlite3_vfs* const layer = sqlite3_vfs_find("unix");
    return layer;
}

// SQLite allocates this together with the system layer's file, which lies behind it.
struct EncryptedFile : sqlite3_file {
    sqlite3_file* file() { return reinterpret_cast<sqlite3_file*>(this + 1); }

    ByteTable forward;
    ByteTable inverse;
    std::vector<uint8_t> scratch;
    // SQLite keeps the names of its own files, the system layer only points to them.
    std::string temporaryName;
};

EncryptedFile* self(sqlite3_file* file) {
    return static_cast<EncryptedFile*>(file);
}

sqlite3_file* inner(sqlite3_file* file) {
    return self(file)->file();
}

void substitute(const ByteTable& table, const uint8_t* in, uint8_t* out, size_t size) {
    for (size_t i = 0; i < size; ++i) {
        out[i] = table[in[i]];
    }
}

ByteTable drawTable() {
    ByteTable table;
    std::iota(table.begin(), table.end(), uint8_t{0});
    for (uint32_t i = 255; i > 0; --i) {
        std::swap(table[i], table[arc4random_uniform(i + 1)]);
    }
    return table;
}

int writeHead(EncryptedFile& file, const LussetKey& key, int flags) {
    file.forward = flags & SQLITE_OPEN_MAIN_JOURNAL ? HM40_INITIAL_VECTOR_P : drawTable();
    file.inverse = invertTable(file.forward);
    FileHead head;
    head.tables = {file.forward, file.inverse};
    LT_MD159_encrypt_ex(key.context, head.tables.data(), head.tables.data(), kTablesSize);
    const int result = file.file()->pMethods->xWrite(file.file(), &head, kHeadSize, 0);
    // SQLite syncs a journal before it counts on it, but a new database only with its first pages.
    // They may reach the disk before the head, without which nobody can read them.
    return result == SQLITE_OK && (flags & SQLITE_OPEN_MAIN_DB)
               ? file.file()->pMethods->xSync(file.file(), SQLITE_SYNC_NORMAL)
               : result;
}

int readHead(EncryptedFile& file, const LussetKey& key) {
    FileHead head;
    const int result = file.file()->pMethods->xRead(file.file(), &head, kHeadSize, 0);
    if (result != SQLITE_OK) {
        return result;
    }
    if (head.magic != FileHead().magic) {
        return SQLITE_NOTADB;
    }
    LT_MD159_decrypt_ex(key.context, head.tables.data(), head.tables.data(), kTablesSize);
    file.forward = head.tables[0];
    file.inverse = head.tables[1];
    return SQLITE_OK;
}

int prepareHead(EncryptedFile& file, const LussetKey& key, int flags) {
    std::lock_guard lock(g_headMutex);
    const bool isWritable = flags & SQLITE_OPEN_READWRITE;
    const bool isMainJournal = flags & SQLITE_OPEN_MAIN_JOURNAL;
    sqlite3_int64 size = 0;
    int result = file.file()->pMethods->xFileSize(file.file(), &size);
    if (result != SQLITE_OK) {
        return result;
    }
    if (size >= kHeadSize) {
        result = readHead(file, key);
        const bool isEmpty = size == kHeadSize;
        // Of a new file the disk may know the length, but only a part of its head.
        if (result == SQLITE_OK && isEmpty && file.inverse != invertTable(file.forward)) {
            result = SQLITE_NOTADB;
        }
        if (result != SQLITE_NOTADB || !(isMainJournal || isEmpty)) {
            return result;
        }
        // A journal without its head protects nothing yet. SQLite looks at it read-only first and
        // takes one that can't be opened for one to be rolled back.
        if (!isWritable) {
            return SQLITE_CANTOPEN;
        }
        result = file.file()->pMethods->xTruncate(file.file(), 0);
        if (result != SQLITE_OK) {
            return result;
        }
    }
    return isWritable ? writeHead(file, key, flags) : SQLITE_OK;
}

int closeFile(sqlite3_file* file) {
    const int result = inner(file)->pMethods->xClose(inner(file));
    self(file)->~EncryptedFile();
    return result;
}

int readFile(sqlite3_file* file, void* out, int amount, sqlite3_int64 offset) {
    const int result = inner(file)->pMethods->xRead(inner(file), out, amount, offset + kHeadSize);
    int read = amount;
    if (result == SQLITE_IOERR_SHORT_READ) {
        // The missing bytes are zero already and stay so.
        sqlite3_int64 size = 0;
        if (inner(file)->pMethods->xFileSize(inner(file), &size) != SQLITE_OK) {
            return SQLITE_IOERR_READ;
        }
        read = static_cast<int>(std::clamp<sqlite3_int64>(size - kHeadSize - offset, 0, amount));
    } else if (result != SQLITE_OK) {
        // SQLite would call the database damaged, though the next try may go well.
        return result == SQLITE_IOERR_CORRUPTFS ? SQLITE_IOERR_READ : result;
    }
    auto* bytes = static_cast<uint8_t*>(out);
    substitute(self(file)->inverse, bytes, bytes, static_cast<size_t>(read));
    return result;
}

int writeFile(sqlite3_file* file, const void* data, int amount, sqlite3_int64 offset) {
    std::vector<uint8_t>& scratch = self(file)->scratch;
    const auto size = static_cast<size_t>(amount);
    if (scratch.size() < size) {
        scratch.resize(size);
    }
    substitute(self(file)->forward, static_cast<const uint8_t*>(data), scratch.data(), size);
    return inner(file)->pMethods->xWrite(inner(file), scratch.data(), amount, offset + kHeadSize);
}

int truncateFile(sqlite3_file* file, sqlite3_int64 size) {
    return inner(file)->pMethods->xTruncate(inner(file), size + kHeadSize);
}

int syncFile(sqlite3_file* file, int flags) {
    return inner(file)->pMethods->xSync(inner(file), flags);
}

int fileSize(sqlite3_file* file, sqlite3_int64* size) {
    const int result = inner(file)->pMethods->xFileSize(inner(file), size);
    *size = std::max<sqlite3_int64>(*size - kHeadSize, 0);
    return result;
}

int lockFile(sqlite3_file* file, int level) {
    return inner(file)->pMethods->xLock(inner(file), level);
}

int unlockFile(sqlite3_file* file, int level) {
    return inner(file)->pMethods->xUnlock(inner(file), level);
}

int checkReservedLock(sqlite3_file* file, int* result) {
    return inner(file)->pMethods->xCheckReservedLock(inner(file), result);
}

int controlFile(sqlite3_file*, int, void*) {
    return SQLITE_NOTFOUND;
}

int sectorSize(sqlite3_file* file) {
    return inner(file)->pMethods->xSectorSize(inner(file));
}

// What depends on the place of a sector in the file doesn't hold behind the head.
int deviceCharacteristics(sqlite3_file* file) {
    return inner(file)->pMethods->xDeviceCharacteristics(inner(file)) &
           SQLITE_IOCAP_POWERSAFE_OVERWRITE;
}

// Version 1: no shared memory and no mapped pages, which would pass the substitution by.
constexpr sqlite3_io_methods kFileMethods = {
    .iVersion = 1,
    .xClose = closeFile,
    .xRead = readFile,
    .xWrite = writeFile,
    .xTruncate = truncateFile,
    .xSync = syncFile,
    .xFileSize = fileSize,
    .xLock = lockFile,
    .xUnlock = unlockFile,
    .xCheckReservedLock = checkReservedLock,
    .xFileControl = controlFile,
    .xSectorSize = sectorSize,
    .xDeviceCharacteristics = deviceCharacteristics,
};

// A name without a folder stands for a packaged file.
bool isPackaged(const char* name) {
    return name && !std::strchr(name, '/') && ::access(name, F_OK) != 0 &&
           lussetBase::IO::Directory::getIMP()->exists(name);
}

// The system layer knows no packages, so it gets the contents as a temporary file.
int unpack(const char* name, sqlite3_file* file) {
    const auto packed = lussetBase::IO::File::open(name, FILE_MODE_READ);
    sqlite3_int64 size = 0;
    int result = SQLITE_OK;
    const bool isWhole = packed && lussetBase::IO::readPieces(*packed, [&](std::string_view piece) {
                             const auto count = static_cast<int>(piece.size());
                             result = file->pMethods->xWrite(file, piece.data(), count, size);
                             size += count;
                             return result == SQLITE_OK;
                         });
    return result != SQLITE_OK ? result : isWhole ? SQLITE_OK : SQLITE_CANTOPEN;
}

int openInner(EncryptedFile& file, const char* name, int flags, int* inEffect) {
    constexpr int kTemporary = SQLITE_OPEN_TEMP_DB | SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE |
                               SQLITE_OPEN_EXCLUSIVE | SQLITE_OPEN_DELETEONCLOSE;
    const bool isUnpacked = isPackaged(name);
    const std::string& folder = lussetBase::IO::Directory::getIMP()->getCachePath();
    if ((!name || isUnpacked) && !folder.empty()) {
        // The usual temporary folders don't exist on a phone.
        file.temporaryName = folder + formatText("/%08x%08x.jkb", arc4random(), arc4random());
    }
    const char* realName = file.temporaryName.empty() ? name : file.temporaryName.c_str();
    int result = systemLayer()->xOpen(systemLayer(), realName, file.file(),
                                      isUnpacked ? kTemporary : flags, inEffect);
    if (result == SQLITE_OK && isUnpacked) {
        *inEffect = SQLITE_OPEN_MAIN_DB | SQLITE_OPEN_READONLY;
        result = unpack(name, file.file());
        if (result != SQLITE_OK) {
            file.file()->pMethods->xClose(file.file());
        }
    }
    return result;
}

int fullPathname(sqlite3_vfs*, const char* name, int size, char* out) {
    if (!isPackaged(name)) {
        return systemLayer()->xFullPathname(systemLayer(), name, size, out);
    }
    return std::snprintf(out, static_cast<size_t>(size), "%s", name) < size ? SQLITE_OK
                                                                            : SQLITE_CANTOPEN;
}

int openFile(sqlite3_vfs*, const char* name, sqlite3_file* out, int flags, int* outFlags) {
    out->pMethods = nullptr;
    const auto key = registeredKey();
    if (!key) {
        return SQLITE_IOERR;
    }
    auto* file = new (out) EncryptedFile();
    int inEffect = flags;
    int result = openInner(*file, name, flags, &inEffect);
    if (result == SQLITE_OK) {
        result = prepareHead(*file, *key, inEffect);
        if (result != SQLITE_OK) {
            file->file()->pMethods->xClose(file->file());
        }
    }
    if (result != SQLITE_OK) {
        file->~EncryptedFile();
        out->pMethods = nullptr;
        return result;
    }
    if (outFlags) {
        *outFlags = inEffect;
    }
    file->pMethods = &kFileMethods;
    return SQLITE_OK;
}

}  // namespace

void HK_register_vfs_hm40() {
    std::lock_guard lock(g_mutex);
    if (g_isRegistered) {
        return;
    }
    g_encryptingLayer = g_plainLayer = *systemLayer();
    g_encryptingLayer.zName = ENCRYPTING_FILE_LAYER;
    g_encryptingLayer.szOsFile += static_cast<int>(sizeof(EncryptedFile));
    g_encryptingLayer.xOpen = openFile;
    g_encryptingLayer.xFullPathname = fullPathname;
    g_plainLayer.zName = "HKSTD";
    g_isRegistered = sqlite3_vfs_register(&g_encryptingLayer, 0) == SQLITE_OK &&
                     sqlite3_vfs_register(&g_plainLayer, 0) == SQLITE_OK;
}

void HK_unregister_vfs_hm40() {
    std::lock_guard lock(g_mutex);
    if (g_isRegistered) {
        g_isRegistered = false;
        sqlite3_vfs_unregister(&g_encryptingLayer);
        sqlite3_vfs_unregister(&g_plainLayer);
    }
}

int HK_register_hm40_key(const LussetKey* key) {
    auto copy = key && key->context ? std::make_shared<const LussetKey>(*key) : nullptr;
    std::lock_guard lock(g_mutex);
    g_key = std::move(copy);
    return key && !g_key ? kNo : 0;
}

int HK_is_enable_hm40_module() {
    std::lock_guard lock(g_mutex);
    return g_isRegistered ? 0 : kNo;
}

int HK_is_usable_hm40() {
    return registeredKey() ? 0 : kNo;
}

int HK_detect_hm40_header(const char* path) {
    const auto file = lussetBase::IO::File::open(path, FILE_MODE_READ);
    char start[8];
    if (!file || file->read(start, sizeof(start)) != sizeof(start) ||
        std::memcmp(start, FileHead().magic.data(), 4) != 0) {
        return 0;
    }
    return static_cast<int>(readLittleEndian<uint32_t>(&start[4]));
}
