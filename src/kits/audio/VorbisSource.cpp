/*
 * Decodes Ogg Vorbis from memory through the callbacks of libvorbisfile. Opening measures the run
 * of consistent pages at the file's beginning, and the callbacks show the decoder nothing beyond
 * it. Reading turns the decoder's separate channels into interleaved stereo at the file's own
 * rate. After a lasting error reads give no more frames, which a voice takes for the end.
 */
#include "kits/audio/VorbisSource.h"

#include "framework/core/ByteOrder.h"

namespace kits {

namespace {

// Against the mixer's 48,000 this keeps a voice to at most four source frames for each mixed one.
constexpr int kHighestRate = 192'000;

// The length of a file's beginning in which one page properly follows another. The Ogg library
// loses count of its memory when they contradict each other.
size_t soundSize(std::string_view file) {
    constexpr size_t kHead = 27;
    enum { CONTINUED = 1, FIRST = 2, LAST = 4 };
    size_t at = 0;
    bool isContinued = false;
    for (uint32_t number = 0; at + kHead <= file.size(); ++number) {
        const std::string_view page = file.substr(at);
        const auto flags = static_cast<uint8_t>(page[5]);
        const size_t segments = static_cast<uint8_t>(page[26]);
        // Each page must repeat the first one's serial number and carry the next page number,
        // counted from 0, so a second stream ends the run.
        if (!page.starts_with(std::string_view("OggS\0", 5)) ||
            page.substr(14, 4) != file.substr(14, 4) ||
            readLittleEndian<uint32_t>(&page[18]) != number ||
            bool(flags & FIRST) != (number == 0) || bool(flags & CONTINUED) != isContinued ||
            page.size() < kHead + segments) {
            break;
        }
        // Header, segment table and segments add up: two segments of 255 and 10 bytes make 27 + 2
        // + 265 = 294.
        size_t size = kHead + segments;
        for (size_t i = 0; i < segments; ++i) {
            size += static_cast<uint8_t>(page[kHead + i]);
        }
        if (page.size() < size) {
            break;
        }
        // A last segment of 255 bytes means that its packet goes on in the next page, which must
        // then be flagged as continued.
        isContinued = segments > 0 && static_cast<uint8_t>(page[kHead + segments - 1]) == 255;
        at += size;
        if (flags & LAST) {
            break;
        }
    }
    // Only whole pages are counted, so this is 0 when the first one is already wrong.
    return at;
}

}  // namespace

std::unique_ptr<VorbisSource> VorbisSource::create(std::shared_ptr<const std::string> file) {
    std::unique_ptr<VorbisSource> source(new VorbisSource(std::move(file)));
    return source->open() ? std::move(source) : nullptr;
}

VorbisSource::~VorbisSource() {
    // When opening fails, the library has cleared the decoder itself; a file refused for its rate
    // still needs this.
    if (m_isOpen) {
        ov_clear(&m_decoder);
    }
}

bool VorbisSource::open() {
    m_size = soundSize(*m_file);
    // There is no close callback, since m_file owns the bytes. The decoder keeps the pointer to
    // this object, which therefore must stay where it is.
    const ov_callbacks callbacks{readBytes, seekBytes, nullptr, tellBytes};
    m_isOpen = ov_open_callbacks(this, &m_decoder, nullptr, 0, callbacks) == 0;
    if (!m_isOpen) {
        return false;
    }
    m_rate = static_cast<int>(ov_info(&m_decoder, -1)->rate);
    return m_rate > 0 && m_rate <= kHighestRate;
}

size_t VorbisSource::read(float* samples, size_t frames) {
    size_t done = 0;
    // The decoder may give fewer frames than asked for, so it is asked until the request is full.
    while (done < frames && !m_isBroken) {
        float** channels = nullptr;
        const long count =
            ov_read_float(&m_decoder, &channels, static_cast<int>(frames - done), nullptr);
        // A damaged place is left out. After any other error the decoder must not be asked again:
        // it goes on with half of what it needs.
        m_isBroken = count < 0 && count != OV_HOLE;
        if (count == 0) {
            break;
        }
        // Mono goes to both sides; of more than two channels the first two are used.
        const int last = count > 0 && ov_info(&m_decoder, -1)->channels > 1 ? 1 : 0;
        for (long i = 0; i < count; ++i, ++done) {
            samples[done * 2] = channels[0][i];
            samples[done * 2 + 1] = channels[last][i];
        }
    }
    return done;
}

void VorbisSource::rewind() {
    m_isBroken = m_isBroken || ov_pcm_seek(&m_decoder, 0) != 0;
}

size_t VorbisSource::readBytes(void* target, size_t size, size_t count, void* source) {
    auto& self = *static_cast<VorbisSource*>(source);
    // The position never exceeds the size, as seekBytes() refuses such places, so the difference
    // cannot wrap.
    const size_t read = std::min(size * count, self.m_size - self.m_position);
    std::memcpy(target, self.m_file->data() + self.m_position, read);
    self.m_position += read;
    return size > 0 ? read / size : 0;
}

int VorbisSource::seekBytes(void* source, ogg_int64_t offset, int whence) {
    auto& self = *static_cast<VorbisSource*>(source);
    const auto size = static_cast<ogg_int64_t>(self.m_size);
    const ogg_int64_t from = whence == SEEK_SET   ? 0
                             : whence == SEEK_END ? size
                                                  : static_cast<ogg_int64_t>(self.m_position);
    // Compared before adding, so that a huge offset cannot overflow. At 300 of 1000 bytes,
    // SEEK_CUR takes -300 to 700.
    if (offset < -from || offset > size - from) {
        return -1;
    }
    self.m_position = static_cast<size_t>(from + offset);
    return 0;
}

long VorbisSource::tellBytes(void* source) {
    return static_cast<long>(static_cast<VorbisSource*>(source)->m_position);
}

}  // namespace kits
