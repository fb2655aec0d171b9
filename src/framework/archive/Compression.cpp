/*
 * Deflates or inflates one stream into another in pieces of 16384 bytes. Both public functions set
 * up zlib and let run() do the reading, writing and summing, then judge its last code.
 */
#include "framework/archive/Compression.h"

#include <zlib.h>

#include <array>

#include "framework/archive/Checksums.h"
#include "framework/core/ResultCode.h"
#include "framework/core/Stream.h"

namespace lussetBase::Data::Compression {

namespace {

constexpr size_t kPiece = 16384;

// Drives zlib's step function until it ends or fails; answers zlib's last code.
template <class Step>
int run(z_stream& zlib, IO::Stream& input, IO::Stream& output, tagLT_DEFLATE_RESULT& result,
        Step step) {
    std::array<Bytef, kPiece> in;
    std::array<Bytef, kPiece> out;
    int state = Z_OK;
    bool isAtEnd = false;
    while (state == Z_OK) {
        // New input is read only once zlib has used up the last piece, since next_in points into
        // the same buffer. What follows zlib's end within a piece is read and counted but not
        // used.
        if (zlib.avail_in == 0 && !isAtEnd) {
            const int64_t count = input.read(in.data(), in.size());
            if (count < 0) {
                return Z_ERRNO;
            }
            // An empty read is the end. From then on zlib is told to finish, and the loop goes on
            // until it has given out the rest.
            isAtEnd = count == 0;
            zlib.next_in = in.data();
            zlib.avail_in = static_cast<uInt>(count);
            result.read += static_cast<uint64_t>(count);
            result.readChecksum =
                LT_adler32(result.readChecksum, in.data(), static_cast<size_t>(count));
        }
        zlib.next_out = out.data();
        zlib.avail_out = kPiece;
        state = step(&zlib, isAtEnd ? Z_FINISH : Z_NO_FLUSH);
        const size_t size = kPiece - zlib.avail_out;
        // A short write counts as a failure.
        if (size > 0 && output.write(out.data(), size) != static_cast<int64_t>(size)) {
            return Z_ERRNO;
        }
        result.written += size;
        result.writtenChecksum = LT_adler32(result.writtenChecksum, out.data(), size);
        // If nothing came out either, no further step would help, and the loop must end with this
        // code: the input stopped before the stream's end.
        if (state == Z_BUF_ERROR && size > 0) {
            state = Z_OK;  // only the room for the output was short
        }
    }
    return state;
}

}  // namespace

int32_t deflateStream(IO::Stream& input, IO::Stream& output, tagLT_DEFLATE_RESULT& result) {
    result = {};
    z_stream zlib{};
    if (::deflateInit(&zlib, Z_BEST_COMPRESSION) != Z_OK) {
        return LT_FAILURE;
    }
    // run() returns on each failure instead of throwing it on, so zlib's memory is freed below in
    // any case.
    const int state = run(zlib, input, output, result, ::deflate);
    ::deflateEnd(&zlib);
    return state == Z_STREAM_END ? LT_SUCCESS : LT_FAILURE;
}

int32_t inflateStream(IO::Stream& input, IO::Stream& output, uint32_t checksum) {
    tagLT_DEFLATE_RESULT result;
    z_stream zlib{};
    if (::inflateInit(&zlib) != Z_OK) {
        return LT_FAILURE;
    }
    const int state = run(zlib, input, output, result, ::inflate);
    ::inflateEnd(&zlib);
    // A known checksum also tells that nothing but the end is missing.
    const bool isWhole = checksum == 0 ? state == Z_STREAM_END
                                       : (state == Z_STREAM_END || state == Z_BUF_ERROR) &&
                                             result.writtenChecksum == checksum;
    return isWhole ? LT_SUCCESS : LT_FAILURE;
}

}  // namespace lussetBase::Data::Compression
