/*
 * Holds the process-wide settings and changes those that can vary at run time.
 * takeDeploymentSettings copies values out of RZSecret; until it has run, the copies have just
 * their initial values. After that the switch methods replace single entries by language or host,
 * and updateFontInfo sets the fonts here and in RZSecret. All of it is plain static data without a
 * lock, so a change must not overlap a read on another thread.
 */
#include "framework/core/KorvelCommon.h"

#include "framework/core/RZSecret.h"

namespace {

constexpr int kJapanese = 0;

}  // namespace

// These four start with the same names that the switch methods set for Japanese, so they can be
// used before any switch.
std::string KorvelCommon::m_agreement_ios_file = "/agreement_ios.txt";
std::string KorvelCommon::m_agreement_android_file = "/agreement_android.txt";
std::string KorvelCommon::m_about_cheating_ios_file = "/about_cheating_ios.txt";
std::string KorvelCommon::m_about_cheating_android_file = "/about_cheating_android.txt";
std::string KorvelCommon::m_gdpr_url;
std::string KorvelCommon::m_gdpr_ads_url;
std::string KorvelCommon::m_gdpr_analytics_url;
std::string KorvelCommon::m_consent_module_ads_url;
std::string KorvelCommon::m_consent_module_analytics_url;
std::string KorvelCommon::m_privacy_policy_url;
std::string KorvelCommon::m_privacy_policy_global_url;
std::string KorvelCommon::m_terms_of_service_url;
std::string KorvelCommon::m_terms_of_service_global_url;
std::string KorvelCommon::m_global_consent_url;
std::string KorvelCommon::m_twitter_url;
std::string KorvelCommon::m_facebook_url;
std::string KorvelCommon::m_naver_cafe_url;
std::string KorvelCommon::m_strategy_guide_url;
std::string KorvelCommon::m_invitation_url;
std::string KorvelCommon::m_firebase_auth_id;
std::string KorvelCommon::m_application_version;
std::string KorvelCommon::m_app_secreta_init_key;
// The size is a number of its own and not derived from the key string, so the two have to change
// together.
int KorvelCommon::m_app_secret_init_key_size = 0;
std::string KorvelCommon::m_app_secret_data_key;
int KorvelCommon::m_app_secret_data_key_size = 0;
std::string KorvelCommon::m_res_enc_key;
int KorvelCommon::m_res_enc_key_size = 0;
std::string KorvelCommon::m_font_normal;
std::string KorvelCommon::m_font_normal_fname;
std::string KorvelCommon::m_font_number;
std::string KorvelCommon::m_host_cert_filename;
std::string KorvelCommon::m_faq_redirect_url;
std::string KorvelCommon::m_http_connector_authorization_header;
std::string KorvelCommon::m_host_app;
std::string KorvelCommon::m_data_restoration_url_host;
std::string KorvelCommon::m_resource_host_app;
int64_t KorvelCommon::m_cri_key = 0;
std::string KorvelCommon::m_mtid_client_id;
std::string KorvelCommon::m_mtid_host;

// Running this again would take m_host_app from RZSecret once more and undo switchHostAppAddr.
// Fonts would survive, because updateFontInfo writes them to RZSecret too.
void KorvelCommon::takeDeploymentSettings() {
    m_application_version = RZSecret::m_application_version;
    m_app_secreta_init_key = RZSecret::m_app_secreta_init_key;
    m_app_secret_init_key_size = RZSecret::m_app_secret_init_key_size;
    m_app_secret_data_key = RZSecret::m_app_secret_data_key;
    m_app_secret_data_key_size = RZSecret::m_app_secret_data_key_size;
    m_res_enc_key = RZSecret::m_res_enc_key;
    m_res_enc_key_size = RZSecret::m_res_enc_key_size;
    m_font_normal = RZSecret::m_font_normal;
    m_font_normal_fname = RZSecret::m_font_normal_fname;
    m_font_number = RZSecret::m_font_number;
    m_host_cert_filename = RZSecret::m_host_cert_filename;
    m_faq_redirect_url = RZSecret::m_faq_redirect_url;
    m_http_connector_authorization_header = RZSecret::m_http_connector_authorization_header;
    m_host_app = RZSecret::m_host_app;
    // Starts as the same host as m_host_app, but is a separate copy: switchHostAppAddr replaces
    // only m_host_app.
    m_data_restoration_url_host = RZSecret::m_host_app;
    m_resource_host_app = RZSecret::m_resource_host_app;
    m_cri_key = RZSecret::m_cri_key;
    m_mtid_client_id = RZSecret::m_mtid_client_id;
    m_mtid_host = RZSecret::text("m_mtid_host");

    // These are looked up by a string at run time. The compiler doesn't check the spelling, and
    // renaming a member leaves its lookup key as it was.
    m_consent_module_ads_url = RZSecret::text("m_consent_module_ads_url");
    m_consent_module_analytics_url = RZSecret::text("m_consent_module_analytics_url");
    m_privacy_policy_url = RZSecret::text("m_privacy_policy_url");
    m_privacy_policy_global_url = RZSecret::text("m_privacy_policy_global_url");
    m_terms_of_service_url = RZSecret::text("m_terms_of_service_url");
    m_terms_of_service_global_url = RZSecret::text("m_terms_of_service_global_url");
    m_global_consent_url = RZSecret::text("m_global_consent_url");
    m_naver_cafe_url = RZSecret::text("m_naver_cafe_url");
    m_firebase_auth_id = RZSecret::text("m_firebase_auth_id");
    // Fills the addresses that go by language, so that they are set before any language is chosen.
    switchTwitterUrl(kJapanese);
    switchStrategyGuideUrl(kJapanese);
}

// A language other than 0 is no error: the names set before simply stay.
void KorvelCommon::switchAgreementFileApi(int language) {
    if (language == kJapanese) {
        m_agreement_ios_file = "/agreement_ios.txt";
        m_agreement_android_file = "/agreement_android.txt";
    }
}

void KorvelCommon::switchCheatingFileApi(int language) {
    if (language == kJapanese) {
        m_about_cheating_ios_file = "/about_cheating_ios.txt";
        m_about_cheating_android_file = "/about_cheating_android.txt";
    }
}

void KorvelCommon::switchGdprUrl(int) {
    m_gdpr_url.clear();
}

// Other languages keep the current address: after startup, switchTwitterUrl(1) still leaves the
// Japanese one in place.
void KorvelCommon::switchTwitterUrl(int language) {
    if (language == kJapanese) {
        m_twitter_url = RZSecret::text("m_twitter_url");
    }
}

void KorvelCommon::switchFacebookUrl(int language) {
    if (language == kJapanese) {
        m_facebook_url.clear();
    }
}

// The invitation address changes along with the guide's; it has no switch of its own.
void KorvelCommon::switchStrategyGuideUrl(int language) {
    if (language == kJapanese) {
        m_strategy_guide_url = RZSecret::text("m_strategy_guide_url");
        m_invitation_url = RZSecret::text("m_invitation_url");
    }
}

// Goes one way: no enumerator leads back to the host taken from the deployment settings.
void KorvelCommon::switchHostAppAddr(HOST_TYPE host) {
    if (host == HOST_TYPE_REVIEW) {
        m_host_app = RZSecret::m_review_server_url;
    }
}

void KorvelCommon::updateFontInfo(const char* normal, const char* normalFileName,
                                  const char* number) {
    // Assignment runs from right to left: RZSecret gets the text first and the copy here is taken
    // from it, which keeps both equal. No argument may be null, since a std::string can't be
    // assigned from a null pointer.
    m_font_normal = RZSecret::m_font_normal = normal;
    m_font_normal_fname = RZSecret::m_font_normal_fname = normalFileName;
    m_font_number = RZSecret::m_font_number = number;
}
