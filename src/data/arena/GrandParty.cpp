/*
 * Holds the player's standing in the event as the last reply gave it and answers questions from
 * that copy without asking the server. fetch() sends the number of a lost match along if one is
 * stored, and take() then replaces the whole standing, drops that number and credits the bonuses.
 * The getters combine the standing with master data looked up by its event id, so before the first
 * fetch they work with event 0. Which event was greeted is stored apart from the standing and
 * outlives it.
 */
#include "data/arena/GrandParty.h"

#include <algorithm>

#include "data/errand/BonusResults.h"
#include "data/errand/GiftCall.h"
#include "data/user/UserDataManager.h"
#include "db/models/StoredValue.h"
#include "db/models/master/arena/MstZurovezEraroGpConditionModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/TellServer.h"

static constexpr StoredValue<int> kGreetedEvent("zurovez_eraro_gp_showed_event_start_popup_id", 0,
                                                Store::Main);

GrandParty& GrandParty::getInstance() {
    static GrandParty instance;
    return instance;
}

void GrandParty::fetch(RZHttpAgent& agent, AsyncCallback done) {
    std::string path = "/zurovez_eraro_gp";
    // The number goes with each fetch until take() has seen a proper reply, so a failed call loses
    // nothing.
    if (UserConditionModel::hasZurovezEraroGpLostMatchId()) {
        path += "?user_zurovez_eraro_gp_match_id=" +
                std::to_string(UserConditionModel::getZurovezEraroGpLostMatchId());
    }
    const auto read = [this](const JsonTree& reply) {
        take(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts<UserAchievementsModel>(agent, {.path = path, .judge = judgeNews}, read,
                                              std::move(done));
}

void GrandParty::take(const JsonTree& reply) {
    const ServerObject root(reply);
    const ServerObject event = root.object("zurovez_eraro_gp");
    const ServerObject own = root.object("user_zurovez_eraro_gp");
    const auto number = [](const ServerObject& object, const char* name) {
        return static_cast<int>(object.integer(name));
    };
    // The assignment replaces every field, which also sets jewelsWon back to 0. It is filled in at
    // the end, once the bonuses are credited.
    m_standing = {
        .eventId = number(event, "id"),
        .totalWins = number(event, "total_win_count"),
        .isFirstVisit = root.flag("is_first_time"),
        .isMatchInvalid = root.flag("invalid_battle"),
        .wins = number(own, "win_count"),
        .rankRate = own.text("rank_rate"),
        .challengesToday = number(own, "daily_challenge_count"),
        .rechallengesToday = number(own, "daily_rechallenge_right_exercise_count"),
        .hasRechallenged = own.flag("rechallenge_right_exercised"),
        .wonBonusIds = rizud::alt_json::readIds(root.member("zurovez_eraro_gp_win_bonus_ids")),
    };
    // Only a reply that is a JSON object proves that the server has dealt with the lost match.
    // After anything else the number stays and is sent again.
    if (YAJL_IS_OBJECT(static_cast<yajl_val>(reply))) {
        UserConditionModel::updateZurovezEraroGpLostMatchId(0);
    }
    const auto countJewels = [] {
        return UserDataManager::getInstance().createUserData().getMagicStone();
    };
    // The gain is measured as a difference, so the first count must come before the bonuses are
    // credited: 120 before and 125 after give 5. A balance that fell counts as no gain.
    const int before = countJewels();
    creditBonusResults(root.member("bonus_results"));
    m_standing.jewelsWon = std::max(0, countJewels() - before);
}

void GrandParty::finishLesson(RZHttpAgent& agent, AsyncCallback done) {
    tellServer(agent, {.path = "/pirates_gp_tutorial/finish", .body = ""}, std::move(done));
}

std::optional<MstZurovezEraroGpModel> GrandParty::getEvent() const {
    return MstZurovezEraroGpModel::createZurovezEraroGpModel(m_standing.eventId);
}

// Without master data for the event there are no challenges. A count above the daily maximum gives
// 0, not a negative number.
int GrandParty::getChallengesLeft() const {
    const auto event = getEvent();
    return event ? std::max(0, event->maxDailyChallengeCount - m_standing.challengesToday) : 0;
}

// The limit depends on the wins so far, so it can change from one fetch to the next.
int GrandParty::getRechallengesLeft() const {
    return std::max(0, MstZurovezEraroGpConditionModel::getRechallengeLimitCount(m_standing.eventId,
                                                                                 m_standing.wins) -
                           m_standing.rechallengesToday);
}

// Finds the lowest win count above the given one in a single pass, whatever order the rows come
// in, and returns every bonus that shares it. With 2 wins and rows for 5, 3, 3 and 10, the 5 is
// taken first, the first 3 replaces it, the second 3 joins and the 10 is skipped. The result is
// empty when nothing lies ahead.
std::vector<MstZurovezEraroGpWinBonusModel> GrandParty::getNextBonuses(int wins) const {
    std::vector<MstZurovezEraroGpWinBonusModel> next;
    for (const auto& bonus : MstZurovezEraroGpWinBonusModel::getGpWinBonuses(m_standing.eventId)) {
        if (bonus.winCount <= wins || (!next.empty() && bonus.winCount > next.front().winCount)) {
            continue;
        }
        if (!next.empty() && bonus.winCount < next.front().winCount) {
            next.clear();
        }
        next.push_back(bonus);
    }
    return next;
}

// Compares ids for difference, not for order, so any event other than the one last noted is
// greeted.
bool GrandParty::needsGreeting() const {
    return m_standing.eventId != 0 && m_standing.eventId != kGreetedEvent();
}

void GrandParty::noteGreeting() const {
    kGreetedEvent.set(m_standing.eventId);
}
