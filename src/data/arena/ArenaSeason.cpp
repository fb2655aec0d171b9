/*
 * Remembers which season and stage the server named and when, and looks up their details in the
 * master data. The numbers come in by sync() or set(), and both note the time, on which
 * isUpToDate() rests. What concerns the stage goes through getStage(), so a stage that isn't
 * current counts as none, even while its number is still remembered. Only the parsed rules are
 * kept between calls.
 */
#include "data/arena/ArenaSeason.h"

#include <algorithm>
#include <utility>

#include "data/arena/ArenaChange.h"
#include "data/arena/ArenaPlayer.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/event/Season.h"
#include "framework/json/ServerObject.h"

namespace {

using Stage = MstZurovezEraroStageModel;

// An end that was never set doesn't come.
bool isBefore(int64_t now, const litesql::DateTime& end) {
    // The end itself is already outside: with an end at 1000, 999 is before it and 1000 isn't.
    return end.timeStamp() == UtilityForDateTime::getUnsetTime() || now < end.timeStamp();
}

}  // namespace

ArenaSeason& ArenaSeason::getInstance() {
    static ArenaSeason instance;
    return instance;
}

void ArenaSeason::empty() {
    m_id = m_stageNum = 0;
    m_asked = 0;
}

void ArenaSeason::sync(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [this](const JsonTree& reply) {
        const ServerObject root(reply);
        // Has to come before m_asked is set below, which reads the server's time.
        Login::takeServerTime(root);
        m_id = static_cast<int>(root.integer("zurovez_eraro_id"));
        m_stageNum = static_cast<int>(root.integer("stage_num"));
        m_asked = Login::getServerTime();
        ArenaPlayer::getInstance().setHighestGrade(
            static_cast<int>(root.integer("highest_pirates_grade_id")));
    };
    // Only a start can't do without; the list of characters can, for one.
    const auto handling = batchTag == 0 ? HTTPERROR_HANDLING_SELECT : HTTPERROR_HANDLING_RETRY;
    callServer(agent,
               {.path = "/zurovez_eraro/current",
                .batchTag = batchTag,
                .errorHandling = handling,
                .communicationHandling = handling},
               read, std::move(done));
}

bool ArenaSeason::isUpToDate() const {
    constexpr int64_t kHour = 3600;
    // Whole hours of the clock are compared, not the time passed: asked at 7199 and looked at in
    // 7200, it is 1 against 2, so out of date after one second.
    return m_asked / kHour == Login::getServerTime() / kHour;
}

void ArenaSeason::bringUpToDate(RZHttpAgent& agent, AsyncCallback done) {
    if (isUpToDate()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // ArenaChange::sync() follows only once season and stage have arrived; a failure goes straight
    // to done.
    const auto next = [done = inOneBracket(agent, std::move(done))](RZHttpAgent& same,
                                                                    ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? ArenaChange::sync(same, done) : done(same, result);
    };
    sync(agent, next);
}

void ArenaSeason::set(int seasonId, bool isInFinal) {
    m_id = seasonId;
    // Both of the last stages can be current at once, so the time alone wouldn't decide. A
    // finalist leaves out stage 4, anybody else stage 5.
    const int excluded = isInFinal ? EXHIBITION : FINAL;
    const auto stage =
        currentSeason<Stage>(Login::getServerTime(), [seasonId, excluded](const Stage& each) {
            return each.zurovezEraroId == seasonId && each.stageNum != excluded;
        });
    m_stageNum = stage ? static_cast<int>(stage->stageNum) : 0;
    m_asked = Login::getServerTime();
}

std::optional<MstZurovezEraroModel> ArenaSeason::getSeason() const {
    return MstZurovezEraroModel::loadZurovezEraro(m_id);
}

std::optional<Stage> ArenaSeason::getStage() const {
    return currentSeason<Stage>(Login::getServerTime(), [this](const Stage& stage) {
        return stage.zurovezEraroId == m_id && stage.stageNum == m_stageNum;
    });
}

int ArenaSeason::getStageId() const {
    return static_cast<int>(serverIdOf(getStage()));
}

std::string ArenaSeason::getBackground() const {
    const auto stage = getStage();
    return stage ? stage->topScreenBackgroundSsdFileName.value() : "";
}

int ArenaSeason::getStageNum() const {
    return getStage() ? m_stageNum : 0;
}

ArenaSeason::State ArenaSeason::getState() const {
    const auto stage = getStage();
    const int64_t now = Login::getServerTime();
    // The ends are tested in order, so each case relies on the earlier periods being over. A match
    // end that was never set keeps the state at Matches.
    return !stage                                   ? State::None
           : isBefore(now, stage->rivalMatchEndAt)  ? State::Matches
           : isBefore(now, stage->aggregationEndAt) ? State::Counting
           : m_stageNum < EXHIBITION                ? State::BetweenPhases
                                                    : State::BetweenSeasons;
}

const ArenaRules& ArenaSeason::getRules() const {
    const auto stage = getStage();
    const std::string text = stage ? stage->effectsJson.value() : "";
    // The text is the key of the cache, so a new stage with the same effects isn't parsed again.
    // Callers hold a reference to m_rules, whose content changes with a later call once the text
    // differs.
    if (text != m_rulesText) {
        m_rules = text.empty() ? ArenaRules() : ArenaRules(text);
        m_rulesText = text;
    }
    return m_rules;
}

int ArenaSeason::getBattlesLeft(int usedToday) const {
    const auto stage = getStage();
    return stage ? std::max(0, stage->dailyMaxBattleCount - usedToday) : 0;
}

int ArenaSeason::getOutOfRankingRange() const {
    const auto season = getSeason();
    return season ? static_cast<int>(season->outOfRankingRange) : 0;
}

bool ArenaSeason::isRanked(int place) const {
    const int outOfRange = getOutOfRankingRange();
    // With 1001 as the first place outside, 1000 is ranked and 1001 isn't. A range of 0 or less
    // sets no limit.
    return place >= 1 && (outOfRange <= 0 || place < outOfRange);
}
