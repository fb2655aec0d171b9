#pragma once

#include <optional>
#include <string>
#include <string_view>

// How request bodies and stored settings are enciphered: block by block, then written as text.
namespace lussetBase::Data {

namespace LT159 {
class LussetKey;
}

namespace RB159 {

// Nothing when the key has no cipher context.
std::optional<std::string> encode(const LT159::LussetKey& key, std::string_view plain);
// Ends at the first zero, since zeros fill up the last block.
std::optional<std::string> decode(const LT159::LussetKey& key, std::string_view text);

}  // namespace RB159
}  // namespace lussetBase::Data
