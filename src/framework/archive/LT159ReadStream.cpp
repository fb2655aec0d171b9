#include "framework/archive/LT159ReadStream.h"

#include <algorithm>
#include <cstring>

#include "framework/archive/LT_MD144.h"
#include "framework/archive/LT_MD40.h"
#include "framework/archive/NtyFormat.h"

namespace lussetBase::Data::LT159 {

namespace {

constexpr int32_t kReaderFailed = static_cast<int32_t>(0x80018000);
// A whole number of blocks of every cipher.
constexpr int64_t kBlock = 16;
constexpr size_t kBufferSize = 8192;

uint32_t cipherOf(const NtyReader::SegmentInfo& segment) {
    for (uint32_t cipher : {NTY_CIPHER_MD159, NTY_CIPHER_MD144, NTY_CIPHER_MD40}) {
        if (segment.cipherMethod & cipher) {
            return cipher;
        }
    }
    return NTY_CIPHER_NONE;
}

}  // namespace

int32_t LT159ReadStream::bindNty(const NtyReader& reader, uint32_t index, const LussetKey* key) {
    m_length = 0;
    m_position = 0;
    m_buffer.clear();
    m_key.reset();
    if (const int32_t code = reader.getStream(&m_stored, index, NTY_STREAM_AUTOMATIC); code < 0) {
        return code == NTY_NO_ENTRY ? LT159_NO_ENTRY : code | kReaderFailed;
    }
    const NtyReader::SegmentInfo& segment = reader.segments()[index];
    m_cipher = segment.attributes & NTY_ATTRIBUTE_PLAIN ? NTY_CIPHER_NONE : cipherOf(segment);
    if (!(segment.attributes & NTY_ATTRIBUTE_PLAIN)) {
        if (m_cipher == NTY_CIPHER_NONE || !key || !key->context) {
            m_stored.reset();
            return LT159_NO_ENTRY;
        }
        m_key.emplace(*key);
    }
    m_length = segment.contentLength();
    return LT_SUCCESS;
}

int64_t LT159ReadStream::read(void* destination, size_t size) {
    auto* out = static_cast<uint8_t*>(destination);
    const auto wanted =
        std::min(static_cast<int64_t>(size), std::max<int64_t>(m_length - m_position, 0));
    int64_t done = 0;
    while (done < wanted) {
        const int64_t left = wanted - done;
        const int64_t inBuffer = m_position - m_bufferStart;
        int64_t count = 0;
        if (inBuffer >= 0 && inBuffer < static_cast<int64_t>(m_buffer.size())) {
            count = std::min(left, static_cast<int64_t>(m_buffer.size()) - inBuffer);
            std::memcpy(out + done, m_buffer.data() + inBuffer, static_cast<size_t>(count));
        } else if (m_position % kBlock == 0 && left >= static_cast<int64_t>(kBufferSize)) {
            count = decode(m_position, out + done, static_cast<size_t>(left / kBlock * kBlock));
        } else {
            m_bufferStart = m_position / kBlock * kBlock;
            m_buffer.resize(kBufferSize);
            const int64_t filled =
                decode(m_bufferStart, reinterpret_cast<uint8_t*>(m_buffer.data()), kBufferSize);
            m_buffer.resize(static_cast<size_t>(std::max<int64_t>(filled, 0)));
            if (filled > m_position - m_bufferStart) {
                continue;
            }
        }
        if (count <= 0) {
            return -1;
        }
        done += count;
        m_position += count;
    }
    return done;
}

int64_t LT159ReadStream::decode(int64_t position, uint8_t* destination, size_t size) {
    if (m_stored->getPosition() != position &&
        m_stored->seek(position, IO::SEEK_FROM_START) != position) {
        return -1;
    }
    size_t done = 0;
    while (done < size) {
        const int64_t count = m_stored->read(destination + done, size - done);
        if (count < 0) {
            return -1;
        }
        if (count == 0) {
            break;
        }
        done += static_cast<size_t>(count);
    }
    return decipher(position, destination, done) ? static_cast<int64_t>(done) : -1;
}

bool LT159ReadStream::decipher(int64_t position, uint8_t* bytes, size_t size) {
    const auto length = static_cast<int>(size);
    switch (m_cipher) {
    case NTY_CIPHER_MD159: return LT_MD159_decrypt_ex(m_key->context, bytes, bytes, length) >= 0;
    case NTY_CIPHER_MD144: return LT_MD144_decrypt_ex(m_key->context, bytes, bytes, length) >= 0;
    case NTY_CIPHER_MD40:
        m_key->context->streamPosition =
            static_cast<uint32_t>(position % LT_MD40_KEYSTREAM::kPeriod);
        return LT_MD40_round_bytes(m_key->context, bytes, bytes, length) == 0;
    default: return true;
    }
}

}  // namespace lussetBase::Data::LT159
