#include "framework/archive/RB159.h"

#include "framework/archive/LussetKey.h"
#include "framework/core/Base64.h"

namespace lussetBase::Data::RB159 {

constexpr size_t kBlock = 16;

std::optional<std::string> encode(const LT159::LussetKey& key, std::string_view plain) {
    std::string block(plain);
    block.resize(plain.size() / kBlock * kBlock + kBlock);
    const int length = static_cast<int>(block.size());
    if (!key.context || LT_MD159_encrypt_ex(key.context, block.data(), block.data(), length) < 0) {
        return std::nullopt;
    }
    return LT_rb64_encode(block);
}

std::optional<std::string> decode(const LT159::LussetKey& key, std::string_view text) {
    std::string block = LT_rb64_decode(text);
    block.resize((block.size() + kBlock - 1) / kBlock * kBlock);
    const int length = static_cast<int>(block.size());
    if (!key.context || block.empty() ||
        LT_MD159_decrypt_ex(key.context, block.data(), block.data(), length) < 0) {
        return std::nullopt;
    }
    return block.substr(0, block.find('\0'));
}

}  // namespace lussetBase::Data::RB159
