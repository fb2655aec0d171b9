#include "framework/net/Inflater.h"

namespace lussetBase::Net {

namespace {

constexpr size_t kHeadSize = 2;
constexpr char kGzipStart = '\x1F';
constexpr int kGzip = MAX_WBITS + 16;
constexpr int kRaw = -MAX_WBITS;

bool isZlib(uint8_t first, uint8_t second) {
    return (first & 0xF) == Z_DEFLATED && (first << 8 | second) % 31 == 0;
}

int formOf(std::string_view head) {
    return head.starts_with("\x1F\x8B")                                           ? kGzip
           : isZlib(static_cast<uint8_t>(head[0]), static_cast<uint8_t>(head[1])) ? MAX_WBITS
                                                                                  : kRaw;
}

}  // namespace

Inflater::~Inflater() {
    ::inflateEnd(&m_stream);
}

void Inflater::begin() {
    m_isBegun = true;
    const int form = formOf(m_head);
    m_isGzip = form == kGzip;
    m_state = ::inflateInit2(&m_stream, form);
}

bool Inflater::add(std::string_view packed, const Sink& sink) {
    if (!m_isBegun) {
        m_head += packed;
        if (m_head.size() < kHeadSize) {
            return true;
        }
        begin();
        packed = m_head;
    }
    char piece[16384];
    m_stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    m_stream.avail_in = static_cast<uInt>(packed.size());
    while (true) {
        // Behind the end there may be another member, or something that is no data.
        if (m_state == Z_STREAM_END && m_stream.avail_in > 0) {
            if (!m_isGzip || static_cast<char>(*m_stream.next_in) != kGzipStart) {
                return true;
            }
            m_state = ::inflateReset(&m_stream);
        }
        if (m_state != Z_OK) {
            return m_state == Z_STREAM_END;
        }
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
}

}  // namespace lussetBase::Net
