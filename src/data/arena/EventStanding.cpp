#include "data/arena/EventStanding.h"

#include "db/models/master/raid/MstAssaultRumbleAllianceRankConditionModel.h"
#include "db/models/master/raid/MstAssaultRumbleAllianceRankModel.h"
#include "db/models/master/raid/MstAssaultRumbleEventAllianceRankMapModel.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/paar_ranking.h"
#include "text/paar_reward.h"

namespace text = rzresource::paar_reward;

namespace {

std::string readPercentage(const ServerObject& object) {
    const yajl_val rate = object.member("rank_rate");
    return formatText("%.2f", YAJL_IS_NUMBER(rate) ? YAJL_GET_DOUBLE(rate) : 0.0);
}

}  // namespace

EventRank EventRank::load(int64_t eventId, int64_t rankId) {
    EventRank rank;
    if (const auto row = MstAssaultRumbleAllianceRankModel::createAllianceRankModel(rankId)) {
        rank.name = row->name;
        rank.tier = static_cast<int>(row->tier);
    }
    const int group = MstAssaultRumbleEventAllianceRankMapModel::getConditionGroupId(eventId);
    const auto condition =
        group ? MstAssaultRumbleAllianceRankConditionModel::createConditionModel(group, rankId)
              : std::nullopt;
    if (condition) {
        rank.firstPlace = condition->rankTop;
        rank.lastPlace = condition->rankBottom;
        rank.topPercentage = condition->rankRateTop;
    }
    return rank;
}

bool EventRank::hasTiers() const {
    return name.size() == 1 && std::string("SABCDE").find(name) != std::string::npos;
}

std::string EventRank::getText() const {
    return hasTiers() ? name + std::to_string(tier) : name;
}

std::string EventRank::getCondition() const {
    constexpr int kByPlace = 3;
    if (!hasTiers()) {
        return "";
    }
    // Only the highest goes by places.
    if (name != "S" || tier != kByPlace) {
        return formatText(text::ALLIANCE_RANK_CONDITION_FORMAT_PERCENTAGE_FROM.get(),
                          topPercentage);
    }
    if (lastPlace == 0) {
        return formatText(text::ALLIANCE_RANK_CONDITION_FORMAT_RANK_FROM.get(), firstPlace);
    }
    if (firstPlace == lastPlace) {
        return formatText(text::ALLIANCE_RANK_CONDITION_FORMAT_RANK_FIX.get(), firstPlace);
    }
    return firstPlace == 0 ? ""
                           : formatText(text::ALLIANCE_RANK_CONDITION_FORMAT_RANK_FROM_TO.get(),
                                        firstPlace, lastPlace);
}

EventStanding EventStanding::read(yajl_val reply, int64_t eventId) {
    const ServerObject user = ServerObject(reply).object("user");
    const ServerObject alliance = ServerObject(reply).object("alliance");
    return {.place = static_cast<int>(user.integer("rank")),
            .percentage = readPercentage(user),
            .alliancePlace = static_cast<int>(alliance.integer("rank")),
            .alliancePercentage = readPercentage(alliance),
            .allianceRank =
                EventRank::load(eventId, alliance.integer("assault_rumble_alliance_rank_id"))};
}

std::string EventStanding::describe(int place) {
    using namespace rzresource::paar_ranking;
    return place == 0              ? RANKING_NOT_PARTICIPATED.get()
           : place == OUT_OF_RANGE ? RANKING_OUT_OF_RANGE.get()
                                   : formatText(CAPTION_RANK_FORMAT.get(), place);
}
