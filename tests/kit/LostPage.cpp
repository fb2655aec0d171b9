/*
 * Makes reads of one database page fail with an I/O error. The constructor looks up the page,
 * notes the file's inode and byte range, and puts its own read functions into SQLite's "unix" VFS;
 * the destructor gives the system's back. These calls serve all databases of the process, so the
 * inode decides whose reads fail, and it stays the same when the file is renamed.
 */
#include "tests/kit/LostPage.h"

#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "db/user/KorvelDatabase.h"
#include "litesql/Statement.h"
#include "net/stores/LocalDatabases.h"

namespace {

// The encrypting file layer puts this before the pages.
constexpr off_t kHeadSize = 528;

ino_t g_file = 0;
off_t g_begin = 0;
off_t g_end = 0;

bool isLost(int file, off_t place) {
    struct stat state;
    const bool isIt =
        place >= g_begin && place < g_end && ::fstat(file, &state) == 0 && state.st_ino == g_file;
    errno = isIt ? EIO : errno;
    return isIt;
}

ssize_t readSome(int file, void* out, size_t size) {
    // read() starts at the file's current position, which a seek by 0 tells without moving it.
    return isLost(file, ::lseek(file, 0, SEEK_CUR)) ? -1 : ::read(file, out, size);
}

ssize_t readSomeAt(int file, void* out, size_t size, off_t place) {
    return isLost(file, place) ? -1 : ::pread(file, out, size, place);
}

int64_t ask(const std::string& question) {
    litesql::Statement statement(*korveldb::KorvelDatabase::current, question);
    statement.step();
    return statement.row().integer(0);
}

}  // namespace

LostPage::LostPage(const std::string& table)
    : m_path(LocalDatabases::getDatabasePath()), m_keptPath(m_path + ".kept") {
    // Both questions need the database that is still open, so they come before the reset.
    const int64_t size = ask("PRAGMA page_size");
    const int64_t page = ask("SELECT rootpage FROM sqlite_master WHERE name = '" + table + "'");
    // An open database may still know the page.
    korveldb::KorvelDatabase::current.reset();
    LocalDatabases::openDatabase();
    struct stat state;
    ::stat(m_path.c_str(), &state);
    g_file = state.st_ino;
    // SQLite counts pages from 1: page 3 of 4096 bytes covers 8720 up to, but not including,
    // 12816.
    g_begin = kHeadSize + (page - 1) * size;
    g_end = g_begin + size;
    sqlite3_vfs* const system = sqlite3_vfs_find("unix");
    system->xSetSystemCall(system, "read", reinterpret_cast<sqlite3_syscall_ptr>(readSome));
    for (const char* const name : {"pread", "pread64"}) {
        system->xSetSystemCall(system, name, reinterpret_cast<sqlite3_syscall_ptr>(readSomeAt));
    }
    // Whoever reads the file without SQLite finds a folder, which can't be read either.
    std::filesystem::rename(m_path, m_keptPath);
    std::filesystem::create_directory(m_path);
}

LostPage::~LostPage() {
    sqlite3_vfs* const system = sqlite3_vfs_find("unix");
    // A null name puts back all default calls of the VFS.
    system->xSetSystemCall(system, nullptr, nullptr);
    // Still a folder means that the game has made no new file, so the old one returns; the folder
    // must go first, as a file can't be renamed onto it. Otherwise the new file stays and the old
    // one is deleted.
    if (std::filesystem::is_directory(m_path)) {
        std::filesystem::remove(m_path);
        std::filesystem::rename(m_keptPath, m_path);
    } else {
        std::filesystem::remove(m_keptPath);
    }
}
