/*
 * Decodes the input as a sound file to its end, rewinds it and decodes it again. Before that,
 * mendPages() walks the Ogg pages and sets their checksums anew in place. A source that can't be
 * created ends the run without a read.
 */
#include <numeric>

#include "kits/audio/VorbisSource.cpp"

// Makes the checksums of most changed pages right again, or every change would end at them.
static void mendPages(std::string& file) {
    constexpr size_t kHead = 27;
    for (size_t at = file.find("OggS"); at != std::string::npos; at = file.find("OggS", at + 1)) {
        auto* head = reinterpret_cast<unsigned char*>(&file[at]);
        const size_t rest = file.size() - at;
        // Byte 26 tells how many size bytes follow the head; it is read once 27 bytes are known to
        // be there.
        if (rest < kHead || rest < kHead + head[26]) {
            return;
        }
        const size_t headSize = kHead + head[26];
        const size_t bodySize = std::accumulate(head + kHead, head + headSize, size_t{0});
        // A page with 'x' at this place keeps its checksum, so wrong ones still reach the decoder.
        if (headSize + bodySize <= rest && head[6] != 'x') {
            ogg_page page{head, static_cast<long>(headSize), head + headSize,
                          static_cast<long>(bodySize)};
            ogg_page_checksum_set(&page);
        }
    }
}

// Every file that opens comes to an end, twice.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const auto file = std::make_shared<std::string>(reinterpret_cast<const char*>(data), size);
    mendPages(*file);
    const auto source = kits::VorbisSource::create(file);
    std::vector<float> samples(2 * 512);
    for (int pass = 0; source && pass < 2; ++pass) {
        while (source->read(samples.data(), samples.size() / 2) > 0) {
        }
        source->rewind();
    }
    return 0;
}
