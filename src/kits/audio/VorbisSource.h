#pragma once

#include <vorbis/vorbisfile.h>

#include <memory>
#include <string>

#include "kits/audio/SampleSource.h"

namespace kits {

// Decodes an Ogg Vorbis file while it plays. The file lies in memory, so that the audio thread
// never waits for storage.
class VorbisSource : public SampleSource {
public:
    // Null when the bytes are no such file.
    static std::unique_ptr<VorbisSource> create(std::shared_ptr<const std::string> file);
    ~VorbisSource() override;
    VorbisSource(const VorbisSource&) = delete;
    VorbisSource& operator=(const VorbisSource&) = delete;

    int getRate() const override { return m_rate; }
    size_t read(float* samples, size_t frames) override;
    void rewind() override;

private:
    explicit VorbisSource(std::shared_ptr<const std::string> file) : m_file(std::move(file)) {}
    bool open();
    static size_t readBytes(void* target, size_t size, size_t count, void* source);
    static int seekBytes(void* source, ogg_int64_t offset, int whence);
    static long tellBytes(void* source);

    std::shared_ptr<const std::string> m_file;
    size_t m_size = 0;
    size_t m_position = 0;
    OggVorbis_File m_decoder{};
    bool m_isOpen = false;
    bool m_isBroken = false;
    int m_rate = 0;
};

}  // namespace kits
