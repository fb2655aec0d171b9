#pragma once

#include <string>

#include "framework/core/Stream.h"

namespace lussetBase::IO {

// Reads a stream by lines, or in pieces smaller than the stream likes.
class BufferedReader {
public:
    // The stream must outlive the reader.
    explicit BufferedReader(Stream& stream) : m_stream(stream) {}

    // The number of bytes; less than asked only at the end.
    int64_t read(void* destination, size_t size);
    // The next line with its line feed, which the last may lack; false at the end. What is longer
    // than the limit comes in several pieces.
    bool readLine(std::string& line, size_t limit);

private:
    bool fill();

    Stream& m_stream;
    char m_buffer[4096];
    size_t m_position = 0;
    size_t m_end = 0;
};

}  // namespace lussetBase::IO
