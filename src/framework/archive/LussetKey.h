#pragma once

#include <string_view>

#include "framework/archive/LT_MD159.h"

namespace lussetBase::Data::LT159 {

// A key that owns its cipher context. A copy has a context of its own, as each thread needs one.
class LussetKey {
public:
    LussetKey() = default;
    // From a key of the deployment settings, for all ciphers. Without a context when no key has
    // this length.
    explicit LussetKey(std::string_view key);
    LussetKey(const LussetKey& other);
    LussetKey& operator=(const LussetKey&) = delete;
    virtual ~LussetKey();

    tagLT_MD159_CTX_T* context = nullptr;
};

}  // namespace lussetBase::Data::LT159
