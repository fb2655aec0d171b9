#pragma once

#include <sys/types.h>

#include <cstdint>

// Files by descriptor, with interrupted and partial calls carried through. Failures answer -1 or
// false.
int LT_io_open(const char* path, uint32_t mode);
bool LT_io_close(int file);
int64_t LT_io_read(int file, void* buffer, int64_t size);
// All of it, or -1.
int64_t LT_io_write(int file, const void* data, int64_t length);
int64_t LT_io_seek(int file, int64_t offset, int origin);
int64_t LT_io_tell(int file);
