/*
 * Decides whether the ranking notice is due by comparing the given time with the stored text of
 * its last showing.
 */
#include "db/models/user/RankingDataModel.h"

#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"

static const StoredValue<std::string> kNoticeTime("ranking_notice_model_last_notice_time");
static constexpr int64_t kPause = 2 * 3600;

bool RankingDataModel::isRankingNoticeNeed(int64_t now) {
    const int64_t passed = now - UtilityForDateTime::timeStrToSecond(kNoticeTime());
    // A stored time in the future also makes it due. Otherwise 7199 seconds are too few, 7200
    // enough.
    return passed < 0 || passed >= kPause;
}

void RankingDataModel::updateRankingNoticeTime(int64_t now) {
    kNoticeTime.set(lussetBase::util::LTDateTime(now).toString());
}
