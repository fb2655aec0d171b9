/*
 * Reads, stores and sends the player's title, and prepares the texts for choosing one. save() and
 * send() share post(), which builds the request; they differ in what happens on the reply, as only
 * save() updates the local setting and user data. Whether a title has one part or three depends on
 * the current language, which read() and post() both ask through isComposed().
 */
#include "data/account/PlayerTitle.h"

#include <algorithm>

#include "data/user/UserDataManager.h"
#include "db/master/MstAchievement.h"
#include "db/master/MstAchievementConjunction.h"
#include "db/models/Rows.h"
#include "db/models/user/SettingAchievementModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "text/RZLanguage.h"

using masterdb4::MstAchievement;
using masterdb9::MstAchievementConjunction;
using rizud::alt_json::JsonMember;
using rizud::alt_json::writeIds;

namespace {

void post(const PlayerTitle& title, RZHttpAgent& agent, ReplyReader read, AsyncCallback done,
          int batchTag) {
    // The server gets 0 for a part that isn't chosen: NONE is -1, and max(-1, 0) gives 0, while
    // real ids pass unchanged.
    const auto id = [](int64_t part) { return std::max<int64_t>(part, 0); };
    std::vector ends{id(title.front)};
    std::vector<int64_t> middle;
    // A composed title sends two achievement ids, front before back, and one conjunction id. With
    // front 12, conjunction NONE and back 30 the lists hold 12, 30 and 0. In French there is one
    // achievement id and the conjunction list is empty.
    if (PlayerTitle::isComposed()) {
        ends.push_back(id(title.back));
        middle.push_back(id(title.conjunction));
    }
    callServer(agent,
               {.path = "/user_achievements/set",
                .body = rizud::alt_json::jsonObject(
                    {JsonMember::json("achievement_ids", writeIds(ends)),
                     JsonMember::json("conjunction_ids", writeIds(middle))}),
                .batchTag = batchTag,
                .needsReply = false},
               std::move(read), std::move(done));
}

}  // namespace

bool PlayerTitle::isComposed() {
    return RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_FRENCH;
}

PlayerTitle PlayerTitle::read() {
    const auto setting = SettingAchievementModel::getSetting();
    if (!isComposed()) {
        // The other two parts stay NONE, whatever the setting holds for them.
        return {.front = setting.achievementFront};
    }
    return {setting.achievementFront, setting.achievementConjunction, setting.achievementBack};
}

void PlayerTitle::save(RZHttpAgent& agent, AsyncCallback done) const {
    // The title is copied, as the reply may come when this object is gone. The setting is written
    // here and not before the request, so a refused title doesn't show as chosen on this device.
    const auto read = [title = *this](const JsonTree& reply) {
        auto setting = SettingAchievementModel::getSetting();
        setting.achievementFront = title.front;
        setting.achievementConjunction = title.conjunction;
        setting.achievementBack = title.back;
        setting.update();
        UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
        return ASYNC_RESULT_SUCCESS;
    };
    post(*this, agent, read, std::move(done), 0);
}

void PlayerTitle::send(RZHttpAgent& agent, AsyncCallback done, int batchTag) const {
    post(
        *this, agent, [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; }, std::move(done),
        batchTag);
}

std::vector<std::string> composeTitle(const std::string& front, const std::string& conjunction,
                                      const std::string& back) {
    // Counted in bytes with both quotes, so an accented letter in UTF-8 takes more than one. Parts
    // of 20, 4 and 21 bytes make 47 and stay on one line; one byte more puts the back part on a
    // second line.
    constexpr size_t kLongestLine = 47;
    const std::string start = "\"" + front + conjunction;
    const std::string whole = start + back + "\"";
    // Without a back part there is nothing to break before, so even a longer title stays whole.
    if (whole.size() <= kLongestLine || back.empty()) {
        return {whole};
    }
    return {start, back + "\""};
}

TitleChoices TitleChoices::read() {
    TitleChoices choices;
    const std::vector<int64_t> owned =
        findRows<UserAchievementsModel>().all(&UserAchievementsModel::achievementId);
    for (const auto& row : findRowsInOrder<MstAchievement>(&MstAchievement::serverId, owned)) {
        // An earned achievement that is switched off in the master data is not offered.
        if (row.enable == 1) {
            choices.achievements.push_back({row.serverId, row.title, row.categoryId});
        }
    }
    for (const auto& row :
         findRows<MstAchievementConjunction>(MstAchievementConjunction::Enable == 1).all()) {
        choices.conjunctions.push_back({row.serverId, row.title});
    }
    return choices;
}

std::string TitleChoices::textOf(const std::vector<Entry>& entries, int64_t id) {
    const auto found = std::ranges::find(entries, id, &Entry::id);
    return found == entries.end() ? std::string() : found->text;
}
