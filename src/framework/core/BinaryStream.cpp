#include "framework/core/BinaryStream.h"

#include <algorithm>
#include <cstring>

namespace lussetBase::IO {

int64_t BinaryStream::read(void* destination, size_t size) {
    const int64_t left = std::max<int64_t>(getLength() - m_position, 0);
    const size_t count = std::min(size, static_cast<size_t>(left));
    if (count > 0) {
        std::memcpy(destination, m_contents.data() + m_position, count);
        m_position += static_cast<int64_t>(count);
    }
    return static_cast<int64_t>(count);
}

int64_t BinaryStream::write(const void* source, size_t size) {
    const auto position = static_cast<size_t>(m_position);
    if (position > m_contents.size()) {
        m_contents.resize(position);
    }
    const size_t overwritten = std::min(size, m_contents.size() - position);
    m_contents.replace(position, overwritten, static_cast<const char*>(source), size);
    m_position += static_cast<int64_t>(size);
    return static_cast<int64_t>(size);
}

}  // namespace lussetBase::IO
