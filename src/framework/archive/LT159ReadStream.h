#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/Stream.h"

namespace lussetBase::Data::LT159 {

constexpr int32_t LT159_NO_ENTRY = static_cast<int32_t>(0x80008002);

// The contents of one entry, deciphered while they are read; a compressed entry comes out still
// compressed (see LTFileDecoder). It keeps a copy of the key, so streams with one key may be read
// side by side.
class LT159ReadStream final : public IO::Stream {
public:
    // Negative when there is no such entry, or none that this key can decipher.
    int32_t bindNty(const NtyReader& reader, uint32_t index, const LussetKey* key);

    // -1 when the stored bytes can't be read or deciphered.
    int64_t read(void* destination, size_t size) override;
    int64_t seek(int64_t offset, IO::tagSEEK_ORIGIN origin) override {
        return move(&m_position, m_length, offset, origin);
    }
    int64_t getPosition() override { return m_position; }
    int64_t getLength() override { return m_length; }

private:
    // Reads and deciphers from a place where a cipher block starts. Less than asked for means that
    // the entry has ended there.
    int64_t decode(int64_t position, uint8_t* destination, size_t size);
    bool decipher(int64_t position, uint8_t* bytes, size_t size);

    std::unique_ptr<IO::Stream> m_stored;
    std::optional<LussetKey> m_key;
    uint32_t m_cipher = 0;
    int64_t m_length = 0;
    int64_t m_position = 0;
    // Deciphered bytes around the position, for readers that take a few at a time.
    std::string m_buffer;
    int64_t m_bufferStart = 0;
};

}  // namespace lussetBase::Data::LT159
