#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The deployment settings: hosts, keys, credentials and addresses. They come from settings.json
// among the packaged assets, read once at start; the code holds none of them.
class RZSecret {
public:
    // Fills the members from the file's text; false, with nothing changed, when it is no JSON
    // object or lacks a key that stored files depend on. KorvelCommon takes its copies afterwards.
    static bool load(std::string_view json);

    static std::string m_application_version;
    static std::string m_app_secreta_init_key;
    static int m_app_secret_init_key_size;
    static std::string m_app_secret_data_key;
    static int m_app_secret_data_key_size;
    static std::string m_res_enc_key;
    static int m_res_enc_key_size;
    static std::string m_font_normal;
    static std::string m_font_normal_fname;
    static std::string m_font_number;
    static std::string m_host_cert_filename;
    static std::string m_faq_redirect_url;
    static std::string m_http_connector_authorization_header;
    static std::string m_host_app;
    static std::string m_resource_host_app;
    static std::string m_review_server_url;
    static int32_t m_cri_key;
    static std::string m_mtid_client_id;

    // Any other text of the file (page addresses, event tokens), empty when it is not there.
    static std::string text(const std::string& name);
};
