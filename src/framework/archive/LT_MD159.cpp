/*
 * Keys a context once and then ciphers 16-byte blocks with the schedule kept in it. Creating a
 * context expands the key into round keys for both directions and, if the flags ask for it, keys
 * the stream cipher and the small block cipher from the same bytes. The four cipher functions all
 * go through cipherBlocks, which checks the length and hands each block to cipherBlock.
 * Substitution and column mixing are folded into tables built at compile time, so a column of a
 * middle round costs four lookups.
 */
#include "framework/archive/LT_MD159.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <vector>

#include "framework/archive/CipherTables.h"
#include "framework/archive/LT_MD144.h"
#include "framework/archive/LT_MD40.h"

// Each list holds 4 * (rounds + 1) words: 10 rounds take 44. Duplicated contexts share one
// schedule, so it must not change once makeSchedule has returned it.
struct LT_MD159_SCHEDULE {
    uint32_t rounds = 0;
    std::vector<uint32_t> encryptKeys;
    // In the order in which deciphering needs them, the inner ones already unmixed.
    std::vector<uint32_t> decryptKeys;
};

namespace {

constexpr int kBlockSize = 16;
constexpr uint32_t kColumns = 4;

// Multiplies in a field of bytes where adding is xor: for each set bit of b it adds a, which
// doubles at every step and is reduced as soon as it reaches bit 8. There are no carries, so
// multiply(3, 3) is 3 ^ 6 = 5.
constexpr uint8_t multiply(unsigned a, unsigned b) {
    unsigned product = 0;
    for (; b != 0; b >>= 1) {
        product ^= (b & 1) ? a : 0;
        a <<= 1;
        a ^= (a & 0x100) ? MD159_FIELD : 0;
    }
    return static_cast<uint8_t>(product);
}

// What the byte in row r contributes to a whole mixed column: one table for each row.
using MixTables = std::array<std::array<uint32_t, 256>, 4>;

// The four matrix numbers are the first row of the matrix; each further row is the one above
// turned right by one place. The byte in row 0 thus counts with matrix[0] for output row 0 and
// with matrix[3] for output row 1.
constexpr MixTables makeMixTables(const std::array<uint8_t, 4>& matrix,
                                  const ByteTable& substitution) {
    MixTables tables{};
    for (unsigned row = 0; row < 4; ++row) {
        for (unsigned value = 0; value < 256; ++value) {
            for (unsigned to = 0; to < 4; ++to) {
                const uint32_t part = multiply(substitution[value], matrix[(row + 4 - to) % 4]);
                tables[row][value] |= part << (8 * to);
            }
        }
    }
    return tables;
}

constexpr ByteTable kInverseSubstitution = invertTable(MD159_SUBSTITUTION);
constexpr MixTables kMix = makeMixTables(MD159_MIX, MD159_SUBSTITUTION);
// These tables undo the substitution first and the mixing second. That order lets deciphering run
// through the same loop as enciphering, but it requires the inner round keys to be unmixed too.
constexpr MixTables kUnmix = makeMixTables(MD159_UNMIX, kInverseSubstitution);

// A column of the state is one word, its first row in the lowest byte.
using State = std::array<uint32_t, kColumns>;

// Put together byte by byte, so the input needs no alignment and the result doesn't depend on the
// byte order of the processor.
uint32_t load(const uint8_t* bytes) {
    return bytes[0] | static_cast<uint32_t>(bytes[1]) << 8 | static_cast<uint32_t>(bytes[2]) << 16 |
           static_cast<uint32_t>(bytes[3]) << 24;
}

void store(uint32_t word, uint8_t* bytes) {
    for (int i = 0; i < 4; ++i) {
        bytes[i] = static_cast<uint8_t>(word >> (8 * i));
    }
}

constexpr uint8_t byteOf(uint32_t word, unsigned row) {
    return static_cast<uint8_t>(word >> (8 * row));
}

uint32_t substitute(uint32_t word) {
    uint32_t result = 0;
    for (unsigned row = 0; row < 4; ++row) {
        result |= static_cast<uint32_t>(MD159_SUBSTITUTION[byteOf(word, row)]) << (8 * row);
    }
    return result;
}

// kUnmix also undoes the substitution, so each byte is substituted forward first. The two cancel
// out and only the unmixing of the column remains.
uint32_t unmix(uint32_t word) {
    uint32_t result = 0;
    for (unsigned row = 0; row < 4; ++row) {
        result ^= kUnmix[row][MD159_SUBSTITUTION[byteOf(word, row)]];
    }
    return result;
}

// Where the byte of a row comes from; deciphering shifts the other way.
template <bool Forward>
constexpr unsigned sourceColumn(unsigned column, unsigned row) {
    // With a shift of 1, column 3 takes its byte from column 0 when enciphering and from column 2
    // when deciphering. Adding kColumns - shift instead of subtracting the shift keeps the
    // unsigned number from wrapping.
    const unsigned shift = MD159_ROW_SHIFT[row];
    return (column + (Forward ? shift : kColumns - shift)) % kColumns;
}

// One column after substitution, row shift and mixing, still without the round key. It reads from
// all four columns of the old state, so the state must not be overwritten column by column.
template <bool Forward>
inline uint32_t mixedColumn(const State& state, unsigned column) {
    constexpr const MixTables& tables = Forward ? kMix : kUnmix;
    return tables[0][byteOf(state[sourceColumn<Forward>(column, 0)], 0)] ^
           tables[1][byteOf(state[sourceColumn<Forward>(column, 1)], 1)] ^
           tables[2][byteOf(state[sourceColumn<Forward>(column, 2)], 2)] ^
           tables[3][byteOf(state[sourceColumn<Forward>(column, 3)], 3)];
}

// The last round has no mixing, so it needs the plain substitution table. The four bytes land in
// separate places of the word and can be joined with or.
template <bool Forward>
inline uint32_t lastColumn(const State& state, unsigned column) {
    constexpr const ByteTable& table = Forward ? MD159_SUBSTITUTION : kInverseSubstitution;
    uint32_t result = 0;
    for (unsigned row = 0; row < 4; ++row) {
        const uint32_t word = state[sourceColumn<Forward>(column, row)];
        result |= static_cast<uint32_t>(table[byteOf(word, row)]) << (8 * row);
    }
    return result;
}

// Uses one group of four key words before the first round and one after each round. With 10 rounds
// that is group 0, nine mixed rounds and the unmixed last one with group 10. The whole block is in
// the state before anything is stored, which is why in and out may be the same.
template <bool Forward>
void cipherBlock(const uint32_t* keys, uint32_t rounds, const uint8_t* in, uint8_t* out) {
    State state{load(in) ^ keys[0], load(in + 4) ^ keys[1], load(in + 8) ^ keys[2],
                load(in + 12) ^ keys[3]};
    for (uint32_t round = 1; round < rounds; ++round) {
        keys += kColumns;
        state = State{
            mixedColumn<Forward>(state, 0) ^ keys[0], mixedColumn<Forward>(state, 1) ^ keys[1],
            mixedColumn<Forward>(state, 2) ^ keys[2], mixedColumn<Forward>(state, 3) ^ keys[3]};
    }
    keys += kColumns;
    for (unsigned column = 0; column < kColumns; ++column) {
        store(lastColumn<Forward>(state, column) ^ keys[column], out + 4 * column);
    }
}

template <bool Forward>
int cipherBlocks(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    // A length of 0 passes and answers 0 blocks; 48 answers 3.
    if (length < 0 || length % kBlockSize != 0) {
        return -1;
    }
    const LT_MD159_SCHEDULE& schedule = *context->block;
    const uint32_t* keys = (Forward ? schedule.encryptKeys : schedule.decryptKeys).data();
    auto* from = static_cast<const uint8_t*>(in);
    auto* to = static_cast<uint8_t*>(out);
    for (int done = 0; done < length; done += kBlockSize) {
        cipherBlock<Forward>(keys, schedule.rounds, from + done, to + done);
    }
    return length / kBlockSize;
}

// The key itself forms the first words, and each later word is the one keyWords places back xored
// with its changed predecessor. A 16-byte key with 10 rounds gives 44 words, 4 of them the key.
std::vector<uint32_t> expandKey(const uint8_t* key, uint32_t keyWords, uint32_t rounds) {
    std::vector<uint32_t> words(kColumns * (rounds + 1));
    uint8_t constant = MD159_ROUND_CONSTANT;
    for (uint32_t i = 0; i < words.size(); ++i) {
        if (i < keyWords) {
            words[i] = load(key + 4 * i);
            continue;
        }
        uint32_t word = words[i - 1];
        if (i % keyWords == 0) {
            // Row 0 is the lowest byte, so turning the word right by 8 bits moves each byte up one
            // row, and the round constant meets row 0.
            word = substitute(word >> 8 | word << 24) ^ constant;
            constant = multiply(constant, 2);
        } else if (keyWords > 6 && i % keyWords == 4) {
            // Keys longer than 24 bytes get one more substitution halfway between two turns: for
            // 32 bytes at words 12, 20, 28 and so on.
            word = substitute(word);
        }
        words[i] = words[i - keyWords] ^ word;
    }
    return words;
}

std::shared_ptr<const LT_MD159_SCHEDULE> makeSchedule(const uint8_t* key, uint32_t keyLength,
                                                      uint32_t rounds) {
    auto schedule = std::make_shared<LT_MD159_SCHEDULE>();
    schedule->rounds = rounds;
    schedule->encryptKeys = expandKey(key, keyLength / 4, rounds);
    for (uint32_t round = 0; round <= rounds; ++round) {
        // Deciphering starts with the last group: with 10 rounds, round 0 takes words 40 to 43.
        const uint32_t* words = &schedule->encryptKeys[kColumns * (rounds - round)];
        for (uint32_t column = 0; column < kColumns; ++column) {
            // Unmixing a xor gives the xor of the unmixed parts, so a key applied after the
            // unmixing must be unmixed itself. The first and last groups have no mixing beside
            // them and stay as they are.
            const bool isInner = round > 0 && round < rounds;
            schedule->decryptKeys.push_back(isInner ? unmix(words[column]) : words[column]);
        }
    }
    return schedule;
}

}  // namespace

// The key length decides the number of rounds. Without a matching entry, out is left untouched.
int32_t LT_MD159_new(tagLT_MD159_CTX_T** out, const void* key, uint32_t keyLength, uint32_t flags) {
    for (const KeyRounds& known : MD159_ROUNDS) {
        if (known.keyLength == keyLength) {
            return LT_MD159_create_context(out, key, keyLength, known.rounds, flags);
        }
    }
    return LT_MD159_BAD_KEY_LENGTH;
}

// The caller picks the rounds here and owns the new context, to be freed with LT_MD159_delete. On
// an error out is not written.
int32_t LT_MD159_create_context(tagLT_MD159_CTX_T** out, const void* key, uint32_t keyLength,
                                uint32_t rounds, uint32_t flags) {
    // The key is read in words of 4 bytes, and expandKey divides by their number, so 0 must not
    // get through. Without a round, cipherBlock would read past the keys, as it always does the
    // last one.
    if (keyLength < 4 || keyLength % 4 != 0 || rounds < 1) {
        return LT_MD159_BAD_KEY_LENGTH;
    }
    auto* bytes = static_cast<const uint8_t*>(key);
    auto context = std::make_unique<tagLT_MD159_CTX_T>();
    context->block = makeSchedule(bytes, keyLength, rounds);
    // Without its flag, a cipher's pointer stays null, which is how its functions can tell that it
    // is missing.
    if (flags & LT_MD159_STREAM) {
        auto stream = std::make_shared<LT_MD40_KEYSTREAM>();
        LT_MD40_init(stream.get(), bytes, static_cast<int>(keyLength));
        context->stream = std::move(stream);
    }
    if (flags & LT_MD159_SMALL_BLOCK) {
        context->small = std::make_shared<LT_MD144_KEYS>(bytes, keyLength);
    }
    *out = context.release();
    return 0;
}

tagLT_MD159_CTX_T* LT_MD159_duplicate_context(const tagLT_MD159_CTX_T* source,
                                              tagLT_MD159_CTX_T** out) {
    *out = new tagLT_MD159_CTX_T(*source);
    (*out)->streamPosition = 0;
    return *out;
}

// Takes the address of the pointer to set it to null, so a second call does nothing. What
// duplicates share is freed with the last of them.
void LT_MD159_delete(tagLT_MD159_CTX_T** context) {
    if (context) {
        delete *context;
        *context = nullptr;
    }
}

// A length of one block can't be refused, so there is no answer to pass on.
void LT_MD159_encrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out) {
    cipherBlocks<true>(context, in, out, kBlockSize);
}

void LT_MD159_decrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out) {
    cipherBlocks<false>(context, in, out, kBlockSize);
}

int LT_MD159_encrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    return cipherBlocks<true>(context, in, out, length);
}

int LT_MD159_decrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    return cipherBlocks<false>(context, in, out, length);
}
