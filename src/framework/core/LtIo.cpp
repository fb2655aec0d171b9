/*
 * Wraps the system's file calls: mode bits become open flags, and reads and writes that a signal
 * interrupts are started again.
 */
#include "framework/core/LtIo.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>

#include "framework/core/FileMode.h"

int LT_io_open(const char* path, uint32_t mode) {
    if (!path) {
        return -1;
    }
    int flags = O_CLOEXEC;
    // The first test that matches wins; a mode that matches neither opens for reading only.
    flags |= mode & FILE_MODE_READ_WRITE ? O_RDWR : mode & FILE_MODE_WRITE ? O_WRONLY : O_RDONLY;
    flags |= mode & FILE_MODE_CREATE ? O_CREAT : 0;
    flags |= mode & FILE_MODE_TRUNCATE ? O_TRUNC : 0;
    flags |= mode & FILE_MODE_APPEND ? O_APPEND : 0;
    return ::open(path, flags, 0666);
}

bool LT_io_close(int file) {
    return ::close(file) == 0;
}

// May answer fewer bytes than asked for, and 0 at the end of the file.
int64_t LT_io_read(int file, void* buffer, int64_t size) {
    if (!buffer || size <= 0) {
        return -1;
    }
    ssize_t count;
    do {
        count = ::read(file, buffer, static_cast<size_t>(size));
    } while (count < 0 && errno == EINTR);
    return count;
}

// Goes on after a partial write until nothing is left. After -1 some of the bytes may already be
// in the file.
int64_t LT_io_write(int file, const void* data, int64_t length) {
    auto* bytes = static_cast<const char*>(data);
    for (int64_t rest = length; rest > 0;) {
        const ssize_t count = ::write(file, bytes, static_cast<size_t>(rest));
        if (count < 0 && errno == EINTR) {
            continue;
        }
        if (count <= 0) {
            return -1;
        }
        bytes += count;
        rest -= count;
    }
    return length;
}

int64_t LT_io_seek(int file, int64_t offset, int origin) {
    return ::lseek(file, offset, origin);
}

int64_t LT_io_tell(int file) {
    return ::lseek(file, 0, SEEK_CUR);
}
