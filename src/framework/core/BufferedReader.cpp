#include "framework/core/BufferedReader.h"

#include <algorithm>
#include <cstring>

namespace lussetBase::IO {

bool BufferedReader::fill() {
    if (m_position == m_end) {
        m_position = 0;
        m_end =
            static_cast<size_t>(std::max<int64_t>(m_stream.read(m_buffer, sizeof(m_buffer)), 0));
    }
    return m_end > 0;
}

int64_t BufferedReader::read(void* destination, size_t size) {
    size_t done = 0;
    while (done < size && fill()) {
        const size_t count = std::min(size - done, m_end - m_position);
        std::memcpy(static_cast<char*>(destination) + done, m_buffer + m_position, count);
        m_position += count;
        done += count;
    }
    return static_cast<int64_t>(done);
}

bool BufferedReader::readLine(std::string& line, size_t limit) {
    line.clear();
    while (line.size() < limit && !line.ends_with('\n') && fill()) {
        const size_t rest = std::min(limit - line.size(), m_end - m_position);
        const char* const start = m_buffer + m_position;
        const void* const feed = std::memchr(start, '\n', rest);
        const size_t count = feed ? static_cast<const char*>(feed) + 1 - start : rest;
        line.append(start, count);
        m_position += count;
    }
    return !line.empty();
}

}  // namespace lussetBase::IO
