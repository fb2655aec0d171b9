/*
 * Encodes sound as Ogg Vorbis in memory. makeSound asks the given function for one value per
 * frame, feeds them to the encoder in blocks, and lets OggWriter gather the packets into pages;
 * makeTone only supplies a sine for it.
 */
#include "sample/resources/SoundFile.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace {

class OggWriter {
public:
    OggWriter() { ogg_stream_init(&m_stream, 1); }
    ~OggWriter() { ogg_stream_clear(&m_stream); }

    void add(ogg_packet& packet) { ogg_stream_packetin(&m_stream, &packet); }

    // Unforced, it takes only the pages that libogg deems full; forced, it also empties what is
    // left. The bytes are copied at once, for the page points into the stream's own memory.
    void endPage(bool isForced) {
        ogg_page page;
        while (isForced ? ogg_stream_flush(&m_stream, &page)
                        : ogg_stream_pageout(&m_stream, &page)) {
            bytes.append(reinterpret_cast<char*>(page.header), page.header_len);
            bytes.append(reinterpret_cast<char*>(page.body), page.body_len);
        }
    }

    std::string bytes;

private:
    ogg_stream_state m_stream;
};

}  // namespace

std::string makeSound(float seconds, const std::function<float(float time)>& sample, int rate,
                      int channels) {
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, rate, 0.6f) != 0) {
        throw std::runtime_error("no encoder for this kind of sound");
    }
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state encoder;
    vorbis_analysis_init(&encoder, &info);
    vorbis_block block;
    vorbis_block_init(&encoder, &block);

    OggWriter writer;
    ogg_packet heads[3];
    vorbis_analysis_headerout(&encoder, &comment, &heads[0], &heads[1], &heads[2]);
    for (ogg_packet& head : heads) {
        writer.add(head);
    }
    // Forced, so that the sound begins on a fresh page behind the three heads, as Ogg Vorbis
    // demands.
    writer.endPage(true);

    const int frames = static_cast<int>(std::lround(seconds * static_cast<float>(rate)));
    constexpr int kAtOnce = 1024;
    // The pass with a count of 0 is needed: writing no frames tells the encoder that the sound has
    // ended. 2500 frames go as 1024, 1024, 452 and 0.
    for (int start = 0, count = 1; count > 0; start += count) {
        count = std::min(kAtOnce, frames - start);
        float** const buffer = vorbis_analysis_buffer(&encoder, kAtOnce);
        for (int i = 0; i < count; ++i) {
            const float value = sample(static_cast<float>(start + i) / static_cast<float>(rate));
            for (int channel = 0; channel < channels; ++channel) {
                // Every channel gets the same value.
                buffer[channel][i] = value;
            }
        }
        vorbis_analysis_wrote(&encoder, count);
        while (vorbis_analysis_blockout(&encoder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&encoder, &packet)) {
                writer.add(packet);
                writer.endPage(false);
            }
        }
    }
    writer.endPage(true);

    // The reverse of the setup, since the block refers to the encoder and the encoder to info.
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return writer.bytes;
}

std::string makeTone(float seconds, float frequency, float loudness, int rate, int channels) {
    return makeSound(
        seconds,
        [=](float time) {
            return loudness * std::sin(2 * std::numbers::pi_v<float> * frequency * time);
        },
        rate, channels);
}
