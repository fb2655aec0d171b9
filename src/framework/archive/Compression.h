#pragma once

#include <cstdint>

namespace lussetBase::IO {
class Stream;
}

// zlib streams from one stream into another.
namespace lussetBase::Data::Compression {

// How much went in and came out, with the Adler-32 of each, started from 0.
struct tagLT_DEFLATE_RESULT {
    uint64_t read = 0;
    uint64_t written = 0;
    uint32_t readChecksum = 0;
    uint32_t writtenChecksum = 0;
};

// Both answer LT_SUCCESS, or LT_FAILURE after a failed read or write and for damaged data. The
// output may have a part of the result then.
int32_t deflateStream(IO::Stream& input, IO::Stream& output, tagLT_DEFLATE_RESULT& result);
// A stream without its end is whole only if the output has this Adler-32, started from 0; 0 when
// that isn't known.
int32_t inflateStream(IO::Stream& input, IO::Stream& output, uint32_t checksum = 0);

}  // namespace lussetBase::Data::Compression
