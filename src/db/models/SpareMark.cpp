#include "db/models/SpareMark.h"

#include <fcntl.h>
#include <unistd.h>

#include <string>

#include "framework/core/Directory.h"

namespace {

constexpr char kSet = '1';
constexpr char kUnset = '0';

// The file, or -1 as long as the application has no folder.
int openFile(int mode) {
    const std::string& folder = lussetBase::IO::Directory::getIMP()->getDocumentsPath();
    constexpr int kRights = 0600;
    return folder.empty() ? -1 : open((folder + "/spare_mark").c_str(), mode | O_CLOEXEC, kRights);
}

void write(int mode, char mark) {
    const int file = openFile(mode);
    if (file >= 0) {
        // If even this fails nothing is left to note it on.
        [[maybe_unused]] const ssize_t written = pwrite(file, &mark, 1, 0);
        fsync(file);
        close(file);
    }
}

// A first start on a full disk leaves a file without its byte.
bool hasPlace() {
    const int file = openFile(O_RDONLY);
    const bool has = file >= 0 && lseek(file, 0, SEEK_END) > 0;
    if (file >= 0) {
        close(file);
    }
    return has;
}

}  // namespace

void SpareMark::takePlace() {
    if (!hasPlace()) {
        write(O_WRONLY | O_CREAT, kUnset);
    }
}

void SpareMark::set() {
    write(O_WRONLY | O_CREAT, kSet);
}

void SpareMark::clear() {
    write(O_WRONLY, kUnset);
}

bool SpareMark::isSet() {
    const int file = openFile(O_RDONLY);
    char mark = kUnset;
    if (file >= 0) {
        [[maybe_unused]] const ssize_t count = pread(file, &mark, 1, 0);
        close(file);
    }
    return mark == kSet;
}
