/*
 * Loads an alliance's rank from the master tables and words it for display. load() picks the raid
 * or the assault rumble tables by the kind of event. Both fill the same fields, from which the
 * class, the name with its tier and the condition text are then derived.
 */
#include "data/event/AllianceRank.h"

#include <string_view>

#include "db/models/master/arena/MstAssaultRumbleAllianceRankConditionModel.h"
#include "db/models/master/arena/MstAssaultRumbleAllianceRankModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventAllianceRankMapModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankConditionModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankMapModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankModel.h"
#include "framework/core/TextFormat.h"
#include "text/vinclabattle_reward.h"

namespace {

// A template, because each kind of event has its own row type with the same fields. A missing row
// leaves the defaults.
void takeName(AllianceRank& rank, const auto& row) {
    if (row) {
        rank.name = row->name;
        rank.tier = static_cast<int>(row->tier);
    }
}

void takeCondition(AllianceRank& rank, const auto& row) {
    if (row) {
        rank.firstPlace = row->rankTop;
        rank.lastPlace = row->rankBottom;
        rank.topPercentage = row->rankRateTop;
    }
}

}  // namespace

AllianceRank AllianceRank::load(Event kind, int64_t rankId, int64_t eventId) {
    AllianceRank rank{.id = rankId};
    if (kind == Event::Raid) {
        takeName(rank, MstVinclaAllianceRankModel::createVinclaAllianceRankModel(rankId));
        // Without a condition group, which is 0 here, the places and the percentage keep their
        // defaults.
        if (const int group =
                MstVinclaAllianceRankMapModel::getConditionGroupId(static_cast<int>(eventId))) {
            takeCondition(rank,
                          MstVinclaAllianceRankConditionModel::createConditionModel(group, rankId));
        }
    } else {
        takeName(rank, MstAssaultRumbleAllianceRankModel::createAllianceRankModel(rankId));
        if (const int group =
                MstAssaultRumbleEventAllianceRankMapModel::getConditionGroupId(eventId)) {
            takeCondition(rank, MstAssaultRumbleAllianceRankConditionModel::createConditionModel(
                                    group, rankId));
        }
    }
    return rank;
}

int AllianceRank::getClass() const {
    constexpr std::string_view kClasses = "SABCDE";
    // The length check matters: find() would give 0, the class S, for an empty name, and would
    // also accept a run such as "AB". A single letter gives its place, from 0 for S to 5 for E.
    const size_t place = name.size() == 1 ? kClasses.find(name) : kClasses.npos;
    return place == kClasses.npos ? NO_CLASS : static_cast<int>(place);
}

bool AllianceRank::goesByPlaces() const {
    // S at tier 3 goes by places, while S at tier 2 or A at tier 3 goes by percentage.
    constexpr int kHighest = 3;
    return name == "S" && tier == kHighest;
}

std::string AllianceRank::getText() const {
    // Class A with tier 2 gives "A2"; a name that is no class stands without its tier.
    return getClass() == NO_CLASS ? name : name + std::to_string(tier);
}

std::string AllianceRank::getCondition() const {
    using namespace rzresource::vinclabattle_reward;
    if (getClass() == NO_CLASS) {
        return "";
    }
    if (!goesByPlaces()) {
        return formatText(ALLIANCE_RANK_CONDITION_FORMAT_PERCENTAGE_FROM.get(), topPercentage);
    }
    // A last place of 0 leaves the range open, so this is ruled out before the two places are
    // compared.
    if (lastPlace == 0) {
        return formatText(ALLIANCE_RANK_CONDITION_FORMAT_RANK_FROM.get(), firstPlace);
    }
    if (firstPlace == lastPlace) {
        return formatText(ALLIANCE_RANK_CONDITION_FORMAT_RANK_FIX.get(), firstPlace);
    }
    // Places 2 and 10 give a range; a first place of 0 with a last place set gives no text.
    return firstPlace == 0 ? ""
                           : formatText(ALLIANCE_RANK_CONDITION_FORMAT_RANK_FROM_TO.get(),
                                        firstPlace, lastPlace);
}
