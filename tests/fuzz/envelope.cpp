#include <cstdint>
#include <string>

#include "framework/archive/BEF.h"
#include "framework/archive/LT_MD144.h"
#include "framework/archive/LussetKey.h"

// Opens the input twice: as an envelope, and as what stands in one, so that changes reach further
// than the cipher. Whatever opens can be wrapped again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const lussetBase::Data::LT159::LussetKey key("korvel!!");
    std::string envelope(reinterpret_cast<const char*>(data), size);
    std::string payload;
    BEF_int_decode(*key.context, envelope, &payload);
    if (size < 10) {
        return 0;
    }
    LT_MD144_encrypt_ex(key.context, &envelope[10], &envelope[10],
                        static_cast<int>((size - 10) / 8 * 8));
    if (BEF_int_decode(*key.context, envelope, &payload) == BEF_RESULT_OK) {
        std::string again;
        BEF_int_encode(*key.context, payload, &envelope);
        if (BEF_int_decode(*key.context, envelope, &again) != BEF_RESULT_OK || again != payload) {
            std::abort();
        }
    }
    return 0;
}
