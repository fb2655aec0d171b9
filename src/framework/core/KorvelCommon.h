/*
 * Offers settings as static members, so that callers need no object. The constexpr ones are
 * compiled into whatever includes this header, and changing one means rebuilding its users. The
 * std::string and plain integer ones are single variables defined in KorvelCommon.cpp; they are
 * filled by takeDeploymentSettings and later altered by the switch methods and updateFontInfo.
 * They are public and writable, so code that keeps its own copy won't notice a later switch.
 */
#pragma once

#include <cstdint>
#include <string>

// The settings that the whole system reads: fixed limits, file names, server paths, and copies of
// the deployment settings, some of which follow the display language.
class KorvelCommon {
public:
    // Passed to switchHostAppAddr, which leaves the host alone for a value it doesn't know.
    enum HOST_TYPE { HOST_TYPE_REVIEW = 0 };

    // Takes the deployment settings over; runs once, after RZSecret::load.
    static void takeDeploymentSettings();

    // Languages: 0 Japanese, 1 English, 2 French, 3 Korean. Only Japanese has addresses of its own.
    static void switchAgreementFileApi(int language);
    // Sets the iOS and the Android name together, whichever platform is running.
    static void switchCheatingFileApi(int language);
    // Clears the address whatever the language is.
    static void switchGdprUrl(int language);
    static void switchTwitterUrl(int language);
    // Clears the address for Japanese and leaves it alone otherwise.
    static void switchFacebookUrl(int language);
    // Also sets m_invitation_url.
    static void switchStrategyGuideUrl(int language);
    // Affects requests that read m_host_app afterwards; a host copied earlier stays as it was.
    static void switchHostAppAddr(HOST_TYPE host);
    // The faces of the current language.
    static void updateFontInfo(const char* normal, const char* normalFileName, const char* number);

    static constexpr int m_http_window_size = 524288;
    static constexpr int m_max_message_capacity = 300;
    static constexpr int m_max_message_receive_capacity = 400;
    static constexpr int m_username_length = 20;
    static constexpr int m_max_deck_num = 8;
    static constexpr int m_max_deck_log_num = 30;
    static constexpr int m_log_save_name_length = 20;
    static constexpr float m_long_touch_time = 0.25f;
    // 0 is Japanese, the language for which the switch methods set values.
    static constexpr int m_default_language = 0;
    static constexpr float m_script_message_font_m = 15.0f;
    static constexpr int m_achievement_front_default = 1;
    static constexpr int m_achievement_back_default = 2;
    static constexpr int m_achievement_conjunction_default = 1;
    static constexpr int m_tutorial_teodra_pos_x = 80;

    // LTDateTime starts with this offset: 9 hours of 3600 seconds make 32400. It must keep the
    // form of a sign and four digits; a text that can't be read would leave the offset at 0, which
    // is UTC.
    static constexpr const char* m_time_diff = "+0900";
    static constexpr const char* m_serial_code_input_path = "/serial_campaigns/input";
    static constexpr const char* m_data_restoration_url_api = "/restration_user_data";
    static constexpr const char* m_res_list_path = "/resources/resource_list_path.json";
    // Begins with "/" while the JSON name below doesn't, so the two can't be swapped when a path
    // is put together.
    static constexpr const char* m_res_list_file = "/res_list.nty";
    static constexpr const char* m_res_list_json = "resources.json";
    // The folder names ending in "/" also begin with one, as the storage roots have none at their
    // end: a root, "/container/" and a file name join into a full path without further separators.
    static constexpr const char* m_res_cache_dir = "/container/";
    static constexpr const char* m_scenario_dir_path = "/resources/scenario_resource_path.json";
    static constexpr const char* m_scenario_cache_dir = "/scenario_cache/";
    static constexpr const char* m_scenario_resource_size_list_json = "scenario_lists.json";
    static constexpr const char* m_banner_cache_dir = "/banner_cache/";
    static constexpr const char* m_agreement_cache_dir = "/agreement_cache/";
    static constexpr const char* m_about_cheating_cache_dir = "/about_cheating_cache/";
    static constexpr const char* m_appinfo_cache_dir = "/appinfo_cache/";
    static constexpr const char* m_steeringinfo_cache_dir = "/steeringinfo_cache/";
    static constexpr const char* m_shop_banner_cache_dir = "/shop_banner_cache/";
    static constexpr const char* m_master_cache_dir = "/master_cache/";
    // The .DAT names have no leading "/", so the folder in front must bring its own.
    static constexpr const char* m_enced_res_file = "RES.DAT";
    static constexpr const char* m_enced_opening_res_file = "RES_OPENING.DAT";
    static constexpr const char* m_enced_loading_res_file = "RES_LOADING.DAT";
    static constexpr const char* m_enced_font_file = "FONT.DAT";
    static constexpr const char* m_enced_fillinspace_res_file = "RES_FILLINSPACE.DAT";
    static constexpr const char* m_litesql_db_path = "korvel.db";
    static constexpr const char* m_device_db_path = "device.db";
    // The first member has no number in its name but 01 in its file; from there on member and file
    // agree, up to m_master10_db_path with 10.
    static constexpr const char* m_master_db_path = "korvel_master_db_01.db";
    static constexpr const char* m_master2_db_path = "korvel_master_db_02.db";
    static constexpr const char* m_master3_db_path = "korvel_master_db_03.db";
    static constexpr const char* m_master4_db_path = "korvel_master_db_04.db";
    static constexpr const char* m_master5_db_path = "korvel_master_db_05.db";
    static constexpr const char* m_master6_db_path = "korvel_master_db_06.db";
    static constexpr const char* m_master7_db_path = "korvel_master_db_07.db";
    static constexpr const char* m_master8_db_path = "korvel_master_db_08.db";
    static constexpr const char* m_master9_db_path = "korvel_master_db_09.db";
    static constexpr const char* m_master10_db_path = "korvel_master_db_10.db";
    static constexpr const char* m_kvs_path = "kvs";
    // Includes the dot, so it is appended to a bare name.
    static constexpr const char* m_sndextension = ".ogg";

    // Variables rather than constants because the switch methods assign them. Each begins with
    // "/".
    static std::string m_agreement_ios_file;
    static std::string m_agreement_android_file;
    static std::string m_about_cheating_ios_file;
    static std::string m_about_cheating_android_file;

    static std::string m_gdpr_url;
    static std::string m_gdpr_ads_url;
    static std::string m_gdpr_analytics_url;
    static std::string m_consent_module_ads_url;
    static std::string m_consent_module_analytics_url;
    static std::string m_privacy_policy_url;
    static std::string m_privacy_policy_global_url;
    static std::string m_terms_of_service_url;
    static std::string m_terms_of_service_global_url;
    static std::string m_global_consent_url;
    static std::string m_twitter_url;
    static std::string m_facebook_url;
    static std::string m_naver_cafe_url;
    static std::string m_strategy_guide_url;
    static std::string m_invitation_url;
    static std::string m_firebase_auth_id;

    static std::string m_application_version;
    static std::string m_app_secreta_init_key;
    // Passed along with its key; take both from here, not the length of the string.
    static int m_app_secret_init_key_size;
    static std::string m_app_secret_data_key;
    static int m_app_secret_data_key_size;
    static std::string m_res_enc_key;
    static int m_res_enc_key_size;
    // The three font entries are replaced together by updateFontInfo when the faces change.
    static std::string m_font_normal;
    static std::string m_font_normal_fname;
    static std::string m_font_number;
    static std::string m_host_cert_filename;
    static std::string m_faq_redirect_url;
    static std::string m_http_connector_authorization_header;
    // Read it for each use instead of keeping a copy, as switchHostAppAddr may replace it.
    static std::string m_host_app;
    static std::string m_data_restoration_url_host;
    static std::string m_resource_host_app;
    // Stays 0 until takeDeploymentSettings has run.
    static int64_t m_cri_key;
    static std::string m_mtid_client_id;
    static std::string m_mtid_host;
};
