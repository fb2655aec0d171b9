/*
 * Holds one set of switches, read from app_config.json at the first getInstance() and read again
 * into the same object by refresh(). load() fills the fields through read() and then brings the
 * player's stored options in line with them. dispose() destroys the object, so references from
 * getInstance() must not be kept beyond it; the next question starts again from the header's
 * defaults.
 */
#include "db/models/RZAppConfig.h"

#include <memory>

#include "db/models/user/PlayerOptions.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/LTStorage.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using lussetBase::LTStorage;

namespace {

std::unique_ptr<RZAppConfig> g_config;

// A number written as a string counts as missing and gives the fallback.
float real(const ServerObject& object, const char* name, float fallback) {
    const yajl_val value = object.member(name);
    return YAJL_IS_NUMBER(value) ? static_cast<float>(YAJL_GET_DOUBLE(value)) : fallback;
}

// Without an array under the name the list stays as it was, so after refresh() it may still hold
// the earlier entries.
void readList(const ServerObject& object, const char* name, std::vector<int64_t>& list) {
    if (YAJL_IS_ARRAY(object.member(name))) {
        list = rizud::alt_json::readIds(object.member(name));
    }
}

}  // namespace

const RZAppConfig& RZAppConfig::getInstance() {
    if (!g_config) {
        g_config = std::make_unique<RZAppConfig>();
        g_config->load();
    }
    return *g_config;
}

void RZAppConfig::refresh() {
    // Before the first question there is nothing to renew, as getInstance() will load then.
    // Refilling in place keeps references valid.
    if (g_config) {
        g_config->load();
    }
}

void RZAppConfig::dispose() {
    g_config.reset();
}

void RZAppConfig::load() {
    std::string json;
    if (LTStorage::readToBuffer("app_config.json", lussetBase::STORAGE_READ, json) >= 0) {
        read(json);
    }
    // Runs without a file too, since the switches then still hold their defaults or earlier
    // values.
    clearOptionsThatAreOff();
}

// What the file leaves out has other values than without a file.
void RZAppConfig::read(const std::string& json) {
    const JsonTree tree(json);
    if (!YAJL_IS_OBJECT(tree)) {
        return;
    }
    const ServerObject file(tree);
    const auto number = [&file](const char* name, int fallback) {
        return static_cast<int>(file.integer(name, fallback));
    };
    const int mode = number("serial_code_input_mode", 0);
    // Only 1 and 2 pass; 3 or -1 becomes 0.
    serialCodeInputMode = mode == 1 || mode == 2 ? mode : 0;
    enableQuestWithoutFriend = file.flag("enable_quest_without_friend");
    tutorialScreenShift = file.flag("tutorial_screen_shift");
    enableMat = file.flag("enable_mat", true);
    enableFacebook = file.flag("enable_facebook", true);
    enableQuestSkillKnockbackEffectSub = file.flag("enable_quest_skill_knockback_effect_sub", true);
    enablePrizeExchange = file.flag("enable_prize_exchange", true);
    enableTobbleErrand = file.flag("enable_tobble_errand", true);
    // Without a file this stays false; a file that lacks the key turns it on.
    enableCri = file.flag("enable_cri", true);
    recommendedRankOfColosseum = number("recommended_rank_of_colosseum", 0);
    readList(file, "reprint_colosseum_day_of_week", reprintColosseumDayOfWeek);
    // A file that lacks the key gives 100, no file at all leaves 0.
    userRankForSpecialErrand = number("eneble_user_rank_for_special_errand", 100);
    supportCharacterUserRankBorder = number("support_character_available_user_rank_border", 0);
    enableEffectPencil = file.flag("enable_effect_pencil", true);
    enableOptionSkillMovieOnceADay = file.flag("enable_option_skill_movie_once_a_day", true);
    enableOptionMovieActionSkillMovieOnceADay =
        file.flag("enable_option_movie_action_skill_movie_once_a_day", true);
    readList(file, "disable_multi_log_type_list", disableMultiLogTypeList);
    labelMinValue = number("label_min_value", 100);
    mapGameFriendTimeCoefficient = real(file, "map_game_friend_time_coefficient", 1);
    questFriendTimeCoefficient = real(file, "quest_friend_time_coefficient", 1);
    rookieUserRankBorder = real(file, "rookie_user_rank_border", 0);
    maxBulkReceiveGift = number("max_bulk_receive_gift", 20);
}

void RZAppConfig::clearOptionsThatAreOff() const {
    using namespace PlayerOptions;
    // Asking for the player's option as well limits the writes to the load that finds it still on.
    // The stored ids are cleared together with the option that they belong to.
    if (!enableOptionSkillMovieOnceADay && areSkillMoviesDaily()) {
        areSkillMoviesDaily.set(false);
        UserConditionModel::updateDisableMovieSkillIds({});
    }
    if (!enableOptionMovieActionSkillMovieOnceADay && areActionSkillMoviesDaily()) {
        areActionSkillMoviesDaily.set(false);
        UserConditionModel::updateDisableMovieActionSkillMovieIds({});
    }
}
