#pragma once

#include "db/models/user/UserConfigModel.h"

// A switch that the player may change, and how it stands until he does.
class PlayerOption {
public:
    // The old key is the one under which earlier versions kept it in the database.
    constexpr PlayerOption(const char* key, const char* oldKey, bool fallback)
        : m_key(key), m_oldKey(oldKey), m_fallback(fallback) {}
    // Until then it stands as another one.
    constexpr PlayerOption(const char* key, const char* oldKey, const PlayerOption& other)
        : m_key(key), m_oldKey(oldKey), m_other(&other) {}

    bool operator()() const {
        return UserConfigModel::loadSetting(m_key, m_oldKey, m_other ? (*m_other)() : m_fallback);
    }
    void set(bool isOn) const { UserConfigModel::writeSetting(m_key, isOn); }

private:
    const char* m_key;
    const char* m_oldKey;
    bool m_fallback = false;
    const PlayerOption* m_other = nullptr;
};

namespace PlayerOptions {

inline constexpr PlayerOption isMusicOn{"user_config_bgm", "bgm", true};
inline constexpr PlayerOption areEffectsOn{"user_config_se", "se", true};
inline constexpr PlayerOption areVoicesOn{"user_config_voice", "se", areEffectsOn};
inline constexpr PlayerOption areNotificationsOn{"user_config_localpush", nullptr, true};

// Whether all that was downloaded stays, or only what the player needs now.
inline constexpr PlayerOption keepsAllData{"user_config_data_all_cache", nullptr, true};
inline constexpr PlayerOption hasBoxPages{"user_config_character_box_pager", nullptr, true};
// Whether crews of its own play the board game, or the usual ones.
inline constexpr PlayerOption hasBoardCrews{"user_config_mapgame_deck_mode", nullptr, false};

// In battles. Supporters act also when they aren't shown.
inline constexpr PlayerOption areSupportersShown{"user_config_support_effect", "support_effect",
                                                 true};
inline constexpr PlayerOption areSkillMoviesDaily{"user_config_skill_movie_once_a_day",
                                                  "skill_movie_once_a_day", false};
inline constexpr PlayerOption areActionSkillMoviesDaily{
    "user_config_movie_action_skill_movie_once_a_day", "movie_action_skill_movie_once_a_day",
    false};
inline constexpr PlayerOption doActionSkillsJudgeThemselves{
    "user_config_tap_skip_movie_action_skill", "tap_skip_movie_action_skill", false};
inline constexpr PlayerOption arePartnersStampsShown{"user_config_partner_stamp", "partner_stamp",
                                                     true};

// In the arena's fights.
inline constexpr PlayerOption isActionOrderShown{"user_config_action_order", "action_order", false};
inline constexpr PlayerOption areSkillGaugesShown{"user_config_skill_gauge_bar", "skill_gauge_bar",
                                                  false};
inline constexpr PlayerOption areFightsFast{"user_config_high_speed", nullptr, false};

}  // namespace PlayerOptions
