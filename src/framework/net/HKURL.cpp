#include "framework/net/HKURL.h"

#include <curl/curl.h>

#include "framework/core/ResultCode.h"

namespace lussetBase::Net {

namespace {

constexpr std::pair<std::string_view, int32_t> kDefaultPorts[] = {
    {"ftp", 20}, {"smtp", 25},   {"gopher", 70}, {"http", 80},
    {"ws", 80},  {"https", 443}, {"wss", 443},   {"mqtt", 1883},
};

std::string part(CURLU* address, CURLUPart name) {
    char* text = nullptr;
    if (::curl_url_get(address, name, &text, 0) != CURLUE_OK) {
        return {};
    }
    std::string result = text;
    ::curl_free(text);
    return result;
}

}  // namespace

int32_t HKURL::parse(const std::string& text) {
    *this = HKURL();
    const std::unique_ptr<CURLU, decltype(&::curl_url_cleanup)> address(::curl_url(),
                                                                        ::curl_url_cleanup);
    if (::curl_url_set(address.get(), CURLUPART_URL, text.c_str(),
                       CURLU_NON_SUPPORT_SCHEME | CURLU_PATH_AS_IS) != CURLUE_OK) {
        return LT_FAILURE;
    }
    scheme = part(address.get(), CURLUPART_SCHEME);
    host = part(address.get(), CURLUPART_HOST);
    path = part(address.get(), CURLUPART_PATH);
    if (const std::string query = part(address.get(), CURLUPART_QUERY); !query.empty()) {
        path += '?' + query;
    }
    if (const std::string fragment = part(address.get(), CURLUPART_FRAGMENT); !fragment.empty()) {
        path += '#' + fragment;
    }
    for (const auto& [name, number] : kDefaultPorts) {
        if (name == scheme) {
            port = defaultPort = number;
        }
    }
    if (const std::string named = part(address.get(), CURLUPART_PORT); !named.empty()) {
        port = std::stoi(named);
    }
    return LT_SUCCESS;
}

}  // namespace lussetBase::Net
