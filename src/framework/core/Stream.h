#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace lussetBase::IO {

enum tagSEEK_ORIGIN { SEEK_FROM_START, SEEK_FROM_POSITION, SEEK_FROM_END };

// Bytes to read or write, wherever they lie: a file, a packaged asset, memory, an archive's entry.
// What a stream does not offer answers -1. One thread uses it at a time.
class Stream {
public:
    Stream() = default;
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;
    virtual ~Stream() = default;

    // The number of bytes, 0 at the end, negative on an error.
    virtual int64_t read(void* destination, size_t size) { return -1; }
    virtual int64_t write(const void* source, size_t size) { return -1; }
    // The new position. Offsets from the end count backwards.
    virtual int64_t seek(int64_t offset, tagSEEK_ORIGIN origin) { return -1; }
    virtual int64_t getPosition() { return -1; }
    virtual int64_t getLength() { return -1; }

protected:
    // seek() for streams that keep their position themselves. A place before the start changes
    // nothing.
    static int64_t move(int64_t* position, int64_t length, int64_t offset, tagSEEK_ORIGIN origin) {
        const int64_t target = origin == SEEK_FROM_START      ? offset
                               : origin == SEEK_FROM_POSITION ? *position + offset
                                                              : length - offset;
        if (target < 0) {
            return -1;
        }
        return *position = target;
    }
};

// Reads the rest of a stream in pieces. False when that fails, or when the function refuses one.
template <class Take>
bool readPieces(Stream& stream, const Take& take) {
    char piece[32768];
    int64_t count;
    while ((count = stream.read(piece, sizeof(piece))) > 0) {
        if (!take(std::string_view(piece, static_cast<size_t>(count)))) {
            return false;
        }
    }
    return count == 0;
}

// Nothing when it can't be read to its end.
std::optional<std::string> readWhole(Stream& stream);

}  // namespace lussetBase::IO

// Ends a stream before its owner does.
inline void LTCloseStream(std::unique_ptr<lussetBase::IO::Stream>* stream) {
    stream->reset();
}
