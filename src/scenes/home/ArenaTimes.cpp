/*
 * Works out when an arena contest ends or next begins and turns that into a short countdown text.
 * The factories fill endAt and nextStartAt from the master data, leave unset what they don't find,
 * and set rest as the text for when neither applies. text then chooses among them at each call, by
 * the same server clock that the factories use.
 */
#include "scenes/home/ArenaTimes.h"

#include "data/user/Login.h"
#include "db/models/Period.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/zurovez_eraro_top.h"
#include "ui/label/LiveText.h"

using namespace rzresource::common;

namespace {

constexpr int64_t kMinute = 60;
constexpr int64_t kHour = 60 * kMinute;
constexpr int64_t kDay = 24 * kHour;

std::string inLargestUnit(int64_t seconds, const rzresource::Resource& days,
                          const rzresource::Resource& hours, const rzresource::Resource& minutes) {
    // Only whole units count and the remainder is dropped: 90000 seconds give 1 day, 5400 give 1
    // hour, and anything under 60 gives 0 minutes.
    const auto& [unit, text] = seconds >= kDay    ? std::pair(kDay, &days)
                               : seconds >= kHour ? std::pair(kHour, &hours)
                                                  : std::pair(kMinute, &minutes);
    return formatText(text->get(), std::to_string(seconds / unit));
}

template <class Event>
ArenaTimes timesOf(const std::optional<Event>& current, const std::optional<Event>& next) {
    ArenaTimes times{.rest = rzresource::zurovez_eraro_top::GP_EVENT_INFO_NOT_HELD};
    // Either event may be absent; its time then stays unset, and text passes over it.
    if (current) {
        times.endAt = secondsOf(current->endAt.value());
    }
    if (next) {
        times.nextStartAt = secondsOf(next->startAt.value());
    }
    return times;
}

}  // namespace

ArenaTimes ArenaTimes::ofSeason(int64_t seasonId) {
    const int64_t now = Login::getServerTime();
    using Stage = MstZurovezEraroStageModel;
    ArenaTimes times{.rest = ZUROVEZ_ERARO_NON_HOLDING};
    if (const auto stage = Stage::findCurrentStage(seasonId, now)) {
        times.endAt = stage->rivalMatchEndAt->timeStamp();
    }
    auto next = Stage::findNextStage(seasonId, now);
    // After the last stage of this season, the next start is looked for in the following one. If
    // that has none either, nextStartAt stays unset.
    if (!next) {
        next = Stage::findNextStage(MstZurovezEraroModel::findNextId(now), now);
    }
    if (next) {
        times.nextStartAt = next->startAt->timeStamp();
    }
    return times;
}

ArenaTimes ArenaTimes::ofGrandParty() {
    const int64_t now = Login::getServerTime();
    using Event = MstZurovezEraroGpModel;
    return timesOf(Event::createZurovezEraroGpModel(Event::findCurrentId(now)),
                   Event::createZurovezEraroGpModel(Event::findNextId(now)));
}

ArenaTimes ArenaTimes::ofAssaultRumble() {
    const int64_t now = Login::getServerTime();
    using Event = MstAssaultRumbleEventModel;
    return timesOf(Event::loadAssaultRumbleEvent(Event::findCurrentId(now)),
                   Event::loadAssaultRumbleEvent(Event::findNextId(now)));
}

std::string ArenaTimes::text() const {
    const int64_t now = Login::getServerTime();
    // A running contest goes before a coming one, so the text moves by itself from the time left
    // to the wait for the next start. The second of endAt itself still counts as running.
    return endAt && now <= *endAt
               ? inLargestUnit(*endAt - now, ZUROVEZ_ERARO_REMAINING_DAY,
                               ZUROVEZ_ERARO_REMAINING_HOUR, ZUROVEZ_ERARO_REMAINING_MINUTE)
           : nextStartAt && now < *nextStartAt
               ? inLargestUnit(*nextStartAt - now, ZUROVEZ_ERARO_GP_START_DAY,
                               ZUROVEZ_ERARO_GP_START_HOUR, ZUROVEZ_ERARO_GP_START_MINUTE)
               : rest;
}

engine::Node* ArenaTimes::createLabel(int width) const {
    // The label's function keeps its own copy of the times, since this object may be gone while
    // the label still asks for the text.
    return LiveText::createSliding(width, FontCodes::FONT_PATTERN_7,
                                   [times = *this] { return times.text(); });
}
