/*
 * Reads the deployment settings from JSON text into static members and a map of all texts. load()
 * collects everything in a local map, checks the keys and only then changes what others see. It
 * takes no lock, so it has to finish before other threads read the members or call text().
 */
#include "framework/core/RZSecret.h"

#include <map>

#include "framework/core/Log.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::ValueMediator;

// These values hold until load() finds others; the key sizes stay 0 until it succeeds.
std::string RZSecret::m_application_version = "15.2.0";
std::string RZSecret::m_app_secreta_init_key;
int RZSecret::m_app_secret_init_key_size = 0;
std::string RZSecret::m_app_secret_data_key;
int RZSecret::m_app_secret_data_key_size = 0;
std::string RZSecret::m_res_enc_key;
int RZSecret::m_res_enc_key_size = 0;
std::string RZSecret::m_font_normal = "TT-Folk-Bold";
std::string RZSecret::m_font_normal_fname = "fob_20140130.ttf";
std::string RZSecret::m_font_number = "Formal436BT-Regular";
std::string RZSecret::m_host_cert_filename = "cacert.pem";
std::string RZSecret::m_faq_redirect_url = "[HTTP_APP_HOST]/user_supports?user_id=[USER_CODE]";
std::string RZSecret::m_http_connector_authorization_header;
std::string RZSecret::m_host_app;
std::string RZSecret::m_resource_host_app;
std::string RZSecret::m_review_server_url;
int32_t RZSecret::m_cri_key = 0;
std::string RZSecret::m_mtid_client_id;

namespace {

constexpr size_t kInitKeySize = 24;
constexpr size_t kDataKeySize = 24;
constexpr size_t kResourceKeySize = 8;

// Made at the first call, so it does not depend on the order in which static objects are
// initialized.
std::map<std::string, std::string>& texts() {
    static std::map<std::string, std::string> texts;
    return texts;
}

bool readTexts(std::string_view json, std::map<std::string, std::string>& found) {
    const JsonTree tree{std::string(json)};
    for (const auto& [name, value] : objectMembers(tree)) {
        // A number is kept as its text, so it lands in the same map as the strings; values of
        // other kinds are left out.
        const char* const number = ValueMediator::asNumber(value, nullptr);
        if (const char* const text = ValueMediator::asString(value, number)) {
            found[name] = text;
        }
    }
    return ValueMediator::asObject(tree);
}

}  // namespace

bool RZSecret::load(std::string_view json) {
    std::map<std::string, std::string> found;
    // Looking up a missing key with [] adds an empty text, whose size of 0 fails the comparison.
    // Absent keys and keys of the wrong length are thus refused alike.
    if (!readTexts(json, found) || found["m_app_secreta_init_key"].size() != kInitKeySize ||
        found["m_app_secret_data_key"].size() != kDataKeySize ||
        found["m_res_enc_key"].size() != kResourceKeySize) {
        logMessage(LogLevel::Fatal, "RZSecret", "settings.json is damaged or lacks a key");
        return false;
    }
    // The font names are not in this list and keep the values set above; the file's texts under
    // those names can be had only from text().
    const std::pair<const char*, std::string*> members[] = {
        {"m_application_version", &m_application_version},
        {"m_app_secreta_init_key", &m_app_secreta_init_key},
        {"m_app_secret_data_key", &m_app_secret_data_key},
        {"m_res_enc_key", &m_res_enc_key},
        {"m_host_cert_filename", &m_host_cert_filename},
        {"m_faq_redirect_url", &m_faq_redirect_url},
        {"m_http_connector_authorization_header", &m_http_connector_authorization_header},
        {"m_host_app", &m_host_app},
        {"m_resource_host_app", &m_resource_host_app},
        {"m_review_server_url", &m_review_server_url},
        {"m_mtid_client_id", &m_mtid_client_id},
    };
    for (const auto& [name, member] : members) {
        // A name that the file lacks leaves its member as it was.
        if (const auto at = found.find(name); at != found.end()) {
            *member = at->second;
        }
    }
    m_app_secret_init_key_size = kInitKeySize;
    m_app_secret_data_key_size = kDataKeySize;
    m_res_enc_key_size = kResourceKeySize;
    // Has to come before the map is moved away below. A missing or unreadable number gives 0.
    m_cri_key = static_cast<int32_t>(std::strtol(found["m_cri_key"].c_str(), nullptr, 10));
    // Replaces the texts of an earlier load as a whole, and includes those that were also copied
    // to members.
    texts() = std::move(found);
    return true;
}

std::string RZSecret::text(const std::string& name) {
    const auto at = texts().find(name);
    return at == texts().end() ? std::string() : at->second;
}
