/*
 * Xors data with a repeating keystream of 255 bytes that LT_MD40_init works out beforehand. The
 * keystream belongs to all duplicates of a context, while each context counts its own
 * streamPosition. Deciphering must therefore begin at the position where enciphering began.
 */
#include "framework/archive/LT_MD40.h"

#include <algorithm>
#include <utility>

#include "framework/archive/CipherTables.h"
#include "framework/archive/LT_MD159.h"

bool LT_MD40_init(LT_MD40_KEYSTREAM* state, const uint8_t* key, int keyLength) {
    if (keyLength < 1 && keyLength != -1) {
        return false;
    }
    const unsigned period = keyLength == -1 ? 1 : static_cast<unsigned>(keyLength);

    ByteTable permutation = MD40_START;
    uint8_t j = 0;
    for (unsigned i = 0; i < permutation.size(); ++i) {
        j = static_cast<uint8_t>(j + permutation[i] + key[i % period]);
        std::swap(permutation[i], permutation[j]);
    }
    // Saved before the loop below, which goes on swapping.
    state->matrix = permutation;

    j = 0;
    // Starts at 1 and ends at 255, so entry 0 is reached only through j, which wraps at 256 by its
    // type.
    for (unsigned i = 1; i <= LT_MD40_KEYSTREAM::kPeriod; ++i) {
        j = static_cast<uint8_t>(j + permutation[i]);
        std::swap(permutation[i], permutation[j]);
        state->bytes[i - 1] = permutation[(permutation[i] + permutation[j]) % 256];
    }
    return true;
}

int LT_MD40_round_bytes(tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    if (!context->stream || length < 0) {
        return -1;
    }
    auto* from = static_cast<const uint8_t*>(in);
    auto* to = static_cast<uint8_t*>(out);
    for (auto left = static_cast<uint32_t>(length); left > 0;) {
        const uint8_t* keys = &context->stream->bytes[context->streamPosition];
        // A run ends where the keystream does: from position 250, 20 bytes take a run of 5 and,
        // from position 0 again, one of 15.
        const uint32_t run = std::min(left, LT_MD40_KEYSTREAM::kPeriod - context->streamPosition);
        for (uint32_t i = 0; i < run; ++i) {
            to[i] = from[i] ^ keys[i];
        }
        from += run;
        to += run;
        left -= run;
        context->streamPosition = (context->streamPosition + run) % LT_MD40_KEYSTREAM::kPeriod;
    }
    return 0;
}

int LT_MD40_round_bytes_ex(tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    // The position goes back to 0 even if the call then fails.
    LT_MD40_reset(context);
    return LT_MD40_round_bytes(context, in, out, length) < 0 ? -1 : length;
}

void LT_MD40_reset(tagLT_MD159_CTX_T* context) {
    context->streamPosition = 0;
}

const uint8_t* LT_MD40_get_matrix(const tagLT_MD159_CTX_T* context) {
    return context->stream ? context->stream->matrix.data() : nullptr;
}
