/*
 * Reads the conditions that a grand party sets for a number of wins: which parts of the rival's
 * team are shown, and the limit of rechallenges. Both go through getModel and fall back to a
 * default when no row fits the event and the win count.
 */
#include "db/models/master/arena/MstZurovezEraroGpConditionModel.h"

#include "db/models/Rows.h"

using Model = MstZurovezEraroGpConditionModel;

std::optional<Model> Model::getModel(int64_t eventId, int winCount) {
    return findRows<Model>(ZurovezEraroGpId == eventId && WinCount == winCount).first();
}

Model::PublicInfo Model::getPublicInfoDefault() {
    return {{ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_LEADER, true},
            {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK1, true},
            {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK2, true},
            {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK3, true}};
}

Model::PublicInfo Model::getRivalPublicInfoMap(int64_t eventId, int winCount) {
    const auto condition = getModel(eventId, winCount);
    // A missing row counts as "all", so the rival is then shown in full.
    const std::string text = condition ? condition->publicOpponentInformation.value() : "all";
    // The words are searched as substrings, so the separator does not matter: "leader,deck2" shows
    // the leader and the second deck and hides the other two.
    const auto names = [&](const char* word) { return text.find(word) != std::string::npos; };
    if (names("all")) {
        return getPublicInfoDefault();
    }
    return {{ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_LEADER, names("leader")},
            {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK1, names("deck1")},
            {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK2, names("deck2")},
            {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK3, names("deck3")}};
}

// Without a row for this win count the limit is 0.
int Model::getRechallengeLimitCount(int64_t eventId, int winCount) {
    const auto condition = getModel(eventId, winCount);
    return condition ? condition->rechallengeLimitCount.value() : 0;
}
