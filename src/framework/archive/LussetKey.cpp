/*
 * Makes, duplicates and frees the cipher context of a key; the pointer stays null when keying
 * fails or the source has none.
 */
#include "framework/archive/LussetKey.h"

namespace lussetBase::Data::LT159 {

LussetKey::LussetKey(std::string_view key) {
    LT_MD159_new(&context, key.data(), static_cast<uint32_t>(key.size()), LT_MD159_ALL);
}

LussetKey::LussetKey(const LussetKey& other) {
    if (other.context) {
        LT_MD159_duplicate_context(other.context, &context);
    }
}

LussetKey::~LussetKey() {
    LT_MD159_delete(&context);
}

}  // namespace lussetBase::Data::LT159
