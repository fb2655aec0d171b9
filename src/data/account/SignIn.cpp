/*
 * Guides a sign-in through the browser: begin() sets the service and purpose, openAddress() gives
 * the page to open and starts the wait, and take() checks what comes back. m_isOpen links the last
 * two, so an answer is accepted once per opened address. Codes and tokens are checked for form
 * before they are used.
 */
#include "data/account/SignIn.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "db/models/user/SnsSignIn.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Utf8.h"
#include "net/http/HttpStatus.h"

namespace {

// Nine digits reach 999,999,999 at most, which fits a 32-bit int, so from_chars can't overflow in
// readCode().
constexpr size_t kLongestCode = 9;
constexpr size_t kLongestToken = 1024;
constexpr size_t kLongestName = 100;

const char* providerOf(int service) {
    static const std::map<int, const char*> providers{
        {SnsSignIn::AUTH_SNS_TYPE_X, "twitter"},
        {SnsSignIn::AUTH_SNS_TYPE_FACEBOOK, "facebook"},
        {SnsSignIn::AUTH_SNS_TYPE_GOOGLE, "google_oauth2"},
        {SnsSignIn::AUTH_SNS_TYPE_PUBLISHER, "mtid"},
    };
    // Throws std::out_of_range for a service that isn't in the map.
    return providers.at(service);
}

// It goes into addresses as it is, and may not change them.
bool isToken(std::string_view text) {
    constexpr std::string_view kAllowed =
        "0123456789-._~+/="
        "abcdefghijklmnopqrstuvwxyz"
        "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    return !text.empty() && text.size() <= kLongestToken &&
           text.find_first_not_of(kAllowed) == std::string_view::npos;
}

std::optional<int> readCode(std::string_view text) {
    int code = 0;
    // Digits alone are accepted: "200" gives 200 and "007" gives 7, but "-1", " 200" and an empty
    // text give nothing.
    const bool isNumber = !text.empty() && text.size() <= kLongestCode &&
                          std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
    if (isNumber) {
        std::from_chars(text.data(), text.data() + text.size(), code);
    }
    return isNumber ? std::optional(code) : std::nullopt;
}

}  // namespace

void SignIn::begin(int service, Purpose purpose) {
    m_service = service;
    m_purpose = purpose;
    // An answer to an address opened earlier no longer counts after this.
    m_isOpen = false;
}

std::string SignIn::openAddress(const std::string& token) {
    m_isOpen = true;
    const std::string provider = std::string("?provider=") + providerOf(m_service);
    // Linking needs the token from AccountRequests::fetchLinkToken() in the address; for a move
    // the parameter is ignored.
    return KorvelCommon::m_host_app +
           (m_purpose == Purpose::Link
                ? "/user_sns_account/start_register" + provider + "&token=" + token
                : "/user_sns_account/start_migrate" + provider);
}

std::optional<SignIn::Result> SignIn::take(std::string_view code, int operation,
                                           std::string_view token, std::string_view account) {
    const std::optional<int> number = readCode(code);
    // A token is required just for the OK status: "200" without one is turned down, while "500"
    // without one is a valid result. An answer turned down leaves m_isOpen set, so the proper one
    // can still follow.
    if (!m_isOpen || operation != static_cast<int>(m_purpose) || !number ||
        (number == HTTP_STATUS_OK && !isToken(token))) {
        return std::nullopt;
    }
    m_isOpen = false;
    // A token that comes with another status is dropped. The name is cleaned before it is cut to
    // kLongestName.
    return Result{*number, *number == HTTP_STATUS_OK ? std::string(token) : std::string(),
                  utf8Prefix(utf8Clean(account), kLongestName), m_service};
}
