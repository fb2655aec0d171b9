#include "framework/core/Base64.h"

#include <openssl/evp.h>

#include <algorithm>

namespace {

constexpr std::string_view kOwn = ".,_";
constexpr std::string_view kStandard = "+/=";

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (char& character : text) {
        if (const size_t at = from.find(character); at != std::string_view::npos) {
            character = to[at];
        }
    }
}

}  // namespace

std::string encodeBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                    reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    return text;
}

std::string decodeBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    const std::unique_ptr<EVP_ENCODE_CTX, decltype(&EVP_ENCODE_CTX_free)> context(
        EVP_ENCODE_CTX_new(), EVP_ENCODE_CTX_free);
    EVP_DecodeInit(context.get());
    auto* const output = reinterpret_cast<unsigned char*>(bytes.data());
    int size = 0;
    int rest = 0;
    if (EVP_DecodeUpdate(context.get(), output, &size,
                         reinterpret_cast<const unsigned char*>(text.data()),
                         static_cast<int>(text.size())) < 0 ||
        EVP_DecodeFinal(context.get(), output + size, &rest) < 0) {
        return {};
    }
    bytes.resize(static_cast<size_t>(size + rest));
    return bytes;
}

std::string LT_rb64_encode(std::string_view bytes) {
    std::string text = encodeBase64(bytes);
    replaceAll(text, kStandard, kOwn);
    return text;
}

std::string LT_rb64_decode(std::string_view text) {
    std::string standard(text);
    replaceAll(standard, kOwn, kStandard);
    return decodeBase64(standard);
}
