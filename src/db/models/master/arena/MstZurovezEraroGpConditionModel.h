#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "db/master/MstZurovezEraroGpCondition.h"

// What of a rival's team is shown before a match of the grand party.
enum ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_TYPE {
    ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_LEADER,
    ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK1,
    ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK2,
    ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK3,
};

// How matches of the grand party change with the player's wins.
class MstZurovezEraroGpConditionModel : public masterdb10::MstZurovezEraroGpCondition {
public:
    using MstZurovezEraroGpCondition::MstZurovezEraroGpCondition;
    using PublicInfo = std::map<ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_TYPE, bool>;

    static std::optional<MstZurovezEraroGpConditionModel> getModel(int64_t eventId, int winCount);
    // Everything is shown unless the table says otherwise.
    static PublicInfo getPublicInfoDefault();
    static PublicInfo getRivalPublicInfoMap(int64_t eventId, int winCount);
    static int getRechallengeLimitCount(int64_t eventId, int winCount);
};
