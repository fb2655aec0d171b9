#include "framework/net/Inflater.h"

namespace lussetBase::Net {

namespace {

constexpr int kAnyHeader = MAX_WBITS + 32;

}  // namespace

Inflater::Inflater() {
    m_state = ::inflateInit2(&m_stream, kAnyHeader);
}

Inflater::~Inflater() {
    ::inflateEnd(&m_stream);
}

bool Inflater::add(std::string_view packed, const Sink& sink) {
    char piece[16384];
    m_stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    m_stream.avail_in = static_cast<uInt>(packed.size());
    while (m_state == Z_OK) {
        m_stream.next_out = reinterpret_cast<Bytef*>(piece);
        m_stream.avail_out = sizeof(piece);
        const int result = ::inflate(&m_stream, Z_NO_FLUSH);
        if (result == Z_BUF_ERROR) {  // waits for more
            return true;
        }
        m_state = result;
        const size_t size = sizeof(piece) - m_stream.avail_out;
        if (size > 0 && !sink(std::string_view(piece, size))) {
            return false;
        }
    }
    return m_state == Z_STREAM_END;
}

}  // namespace lussetBase::Net
