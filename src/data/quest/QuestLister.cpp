/*
 * Builds the quest list of an area by passing each quest through two filters: its own gates, then
 * the events or releases that it depends on. The constructor reads the rows for both, and list()
 * and hasNewQuest() walk them through forEachVisible(), which hands over the quest with the event
 * that makes it visible. create() then merges master data, event, bonus and progress into a
 * QuestInfo. listAll() and find() skip the filters and call create() directly. An Event holds
 * pointers into the lister's schedules and releases, so it must not outlive the lister.
 */
#include "data/quest/QuestLister.h"

#include "data/event/EventOpenDataManager.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/models/MissingText.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/ServerObject.h"

using masterdb3::MstQuest;
using Relation = masterdb3::MstEventQuestRelation;

namespace {

// Whether the event has a time limit for each player, or other conditions.
bool hasCondition(const std::string& json) {
    const JsonTree tree(json);
    return tree && !ServerObject(tree).isNull("time_limit");
}

void readMaster(QuestInfo& info, const MstQuest& quest) {
    info.areaId = quest.areaId;
    info.questId = quest.questId;
    info.episodeDisplayType = quest.episodeType;
    info.episodeNumber = quest.episodeNumber;
    info.episodeFileName = quest.episodeFileName;
    info.questTitle = quest.questName;
    info.recommendInfo = textOrNothing(quest.recommendInfo);
    info.battleNum = quest.battle;
    info.stamina = quest.stamina;
    info.iconColorId = quest.iconColorId;
    info.x = quest.x;
    info.y = quest.y;
    info.subBgId = quest.subBgId;
    info.sortNo = quest.sortNo;
    info.rarityLimit = quest.rarityLimit;
    info.costLimit = quest.costLimit;
    info.difficulty = quest.difficulty;
    info.repeatable = quest.repeatable;
    info.coop = quest.coop;
    info.continueBgm = quest.bgmContinuedAtResult;
    info.increasedStaminaAvailable = quest.isIncreasedResult;
    info.beginnersQuest = quest.isBeginnersQuest;
    info.conditionImageFileName = quest.conditionImageFileName;
    info.conditionSlideText = quest.conditionSlideText;
    info.conditionText = textOrNothing(quest.conditionText);
    info.bossCharacterId = quest.bossCharacterId;
    info.conditionQuest = MstQuestConditionModel::isConditionQuest(quest.questId);
    info.rankingOpenQuest =
        MstFellowRankModel::isRankingOpenQuest(quest.questId, Clock::wallSeconds());
}

void readSchedule(QuestInfo& info, const MstEventScheduleModel& schedule) {
    info.eventScheduleId = schedule.serverId;
    info.eventFinishTime = std::max<int64_t>(schedule.getFinishTime(), 0);
    info.attentionFinishTime = schedule.getAttentionFinishTime();
    // The master data may have set the flag already, so it is added to, not replaced; readMaster()
    // has to run before.
    info.conditionQuest |= hasCondition(schedule.conditionJson);
    if (info.repeatable && info.eventFinishTime > 0) {
        // It begins anew tomorrow.
        constexpr int64_t kDay = 86400;
        const int64_t tomorrow = UtilityForDateTime::getTodaySecond() + kDay;
        // If getTodaySecond() gives 1000000, tomorrow is 1086400: an end at 1200000 becomes
        // 1086399, one at 1050000 stays. An event without end keeps its 0, since the branch is not
        // entered.
        info.eventFinishTime =
            info.eventFinishTime > tomorrow ? tomorrow - 1 : info.eventFinishTime;
    }
}

void readProgress(QuestInfo& info, const UserQuestModel* record) {
    // A repeatable quest is new again each day until it is started; others stop being new with the
    // first try. Without a record the counts below keep their 0.
    info.isNew =
        !record ||
        (info.repeatable ? !UtilityForDateTime::isToday(record->lastStartedTimestamp->timeStamp())
                         : record->tryCount <= 0);
    if (record) {
        const int64_t now = Clock::wallSeconds();
        info.clearCount = record->getClearCount(info.repeatable, now);
        info.clearLimitCount = record->getClearCountOfLimit(info.repeatable, now);
    }
}

const QuestRelease* releaseOf(const QuestReleases& releases, int questId) {
    const auto found = releases.find(questId);
    return found == releases.end() ? nullptr : &found->second;
}

}  // namespace

QuestLister::QuestLister(int areaId, EventLimits& limits, int64_t colosseumBossId)
    : QuestLister(areaId,
                  findRows<Quest>(Quest::AreaId == areaId && Quest::Enable == 1 &&
                                  Quest::ColosseumGroupBossId == colosseumBossId)
                      .orderBy(Quest::SortNo)
                      .all(),
                  limits) {}

// The members are built in the order of their declaration: m_gates reads m_quests, which therefore
// has to be declared before it. The limits are kept by reference and must outlive the lister.
QuestLister::QuestLister(int areaId, std::vector<Quest> quests, EventLimits& limits)
    : m_areaId(areaId),
      m_limits(limits),
      m_quests(std::move(quests)),
      m_gates(m_quests),
      m_progress({areaId}),
      m_bonuses(areaId) {
    if (MstAreaModel::isMapGameQuest(areaId)) {
        // With m_eventIds left empty, findEvent() takes each quest as one that needs no event.
        return;  // these belong to no event
    }
    std::set<int> eventIds;
    for (const Relation& relation :
         findRows<Relation>(Relation::AreaId == areaId && Relation::Enable > 0).all()) {
        m_eventIds[relation.questId].insert(relation.eventId);
        eventIds.insert(relation.eventId);
    }
    if (!eventIds.empty()) {
        const std::vector<int> ids(eventIds.begin(), eventIds.end());
        // For extra areas the query doesn't ask whether a schedule runs now.
        m_schedules =
            MstAreaModel::isExtraQuest(areaId) ? getOwnSchedules(ids) : getRunningSchedules(ids);
        m_jewelReleases = getJewelReleases();
        m_openReleases = EventOpenDataManager::getInstance().getReleasedQuests();
    }
}

std::vector<QuestInfo> QuestLister::list() {
    std::vector<QuestInfo> infos;
    forEachVisible([&](const Quest& quest, const Event& event) {
        infos.push_back(create(quest, event, event.eventId));
        return true;
    });
    return infos;
}

bool QuestLister::hasNewQuest() {
    bool hasNew = false;
    forEachVisible([&](const Quest& quest, const Event&) {
        const UserQuestModel* const record = m_progress.recordOf({m_areaId, quest.questId});
        // One counted try makes also a repeatable quest old here, unlike QuestInfo::isNew, which
        // looks at the day of the last start.
        hasNew = !record || record->tryCount < 1;
        // False ends the walk at the first new quest.
        return !hasNew;
    });
    return hasNew;
}

std::vector<QuestInfo> QuestLister::listAll(int areaId) {
    EventLimits limits;
    const QuestLister lister(areaId, limits);
    std::vector<QuestInfo> infos;
    for (const Quest& quest : lister.m_quests) {
        // The empty event leaves eventId at -1 and sets no end time.
        infos.push_back(lister.create(quest, {}, -1));
    }
    return infos;
}

QuestInfo QuestLister::find(int areaId, int questId) {
    std::vector<Quest> quests =
        findRows<Quest>(Quest::AreaId == areaId && Quest::QuestId == questId && Quest::Enable == 1)
            .orderBy(Quest::SortNo)
            .all();
    if (quests.empty()) {
        logMessage(LogLevel::Warning, "QuestLister", "master_data not found areaId=%d questId=%d",
                   areaId, questId);
        return {};
    }
    EventLimits limits;
    // The rows are copied, not moved, as the first is needed again below.
    const QuestLister lister(areaId, quests, limits);
    Event event = lister.findRelease(questId);
    if (const auto events = lister.m_eventIds.find(questId); events != lister.m_eventIds.end()) {
        for (const Schedule& schedule : lister.m_schedules) {
            if (events->second.contains(schedule.eventId)) {
                // The schedules come newest first, so the first match is the event that began
                // last. It replaces a release found above as a whole.
                event = {schedule.eventId, &schedule};
                break;
            }
        }
    }
    // The quest is shown as its event's also while that doesn't run, as after a long battle.
    const int meantEventId = event.eventId >= 0
                                 ? event.eventId
                                 : MstEventQuestRelationModel::getEventIdByQuestId(questId);
    // While no event is there, eventId stays -1 and isEventQuest() is false; the id looked up
    // above then supplies just type, category, label and clear limit.
    return lister.create(quests.front(), event, meantEventId);
}

void QuestLister::forEachVisible(
    const std::function<bool(const Quest& quest, const Event& event)>& visit) {
    for (const Quest& quest : m_quests) {
        // Quests that are locked, closed or at their clear limit are passed over before their
        // events are looked at.
        if (m_gates.stateOf(quest) == CHALLENGE_STATE_OPEN) {
            const auto event = findEvent(quest);
            if (event && !visit(quest, *event)) {
                return;
            }
        }
    }
}

QuestLister::Event QuestLister::findRelease(int questId) const {
    const QuestRelease* const jewels = releaseOf(m_jewelReleases, questId);
    const QuestRelease* const opened = releaseOf(m_openReleases, questId);
    // When both opened the quest, the jewel release names the event, but both pointers are handed
    // on for create().
    const QuestRelease* const release = jewels ? jewels : opened;
    return {release ? release->eventId : -1, nullptr, jewels, opened};
}

std::optional<QuestLister::Event> QuestLister::findEvent(const Quest& quest) {
    const auto events = m_eventIds.find(quest.questId);
    if (events == m_eventIds.end()) {
        // A default Event, unlike nullopt, means visible without an event.
        return Event();
    }
    // A release is taken before the schedules, so the clear limit of its event isn't asked for.
    if (const Event release = findRelease(quest.questId); release.eventId >= 0) {
        // Nobody opens events before he has come so far.
        return m_limits.hasEventQuests() ? std::optional(release) : std::nullopt;
    }
    for (const Schedule& schedule : m_schedules) {
        if (events->second.contains(schedule.eventId)) {
            // Outside special areas the player's advance isn't asked here. A locked event is
            // settled without isReached(), which may have to count clears.
            const bool isLocked =
                MstAreaModel::isSpecialArea(m_areaId) && !m_limits.isUnlocked(schedule.eventId);
            return isLocked || m_limits.isReached(schedule.eventId)
                       ? std::nullopt
                       : std::optional(Event{schedule.eventId, &schedule});
        }
    }
    return std::nullopt;
}

// The order matters: readSchedule() and readProgress() need the repeatable flag from readMaster(),
// the bonus is sought by the event type, and the jewel check needs the clear count.
QuestInfo QuestLister::create(const Quest& quest, const Event& event, int describedBy) const {
    QuestInfo info;
    readMaster(info, quest);
    info.eventId = event.eventId;
    const auto events = MstEventModel::getRecords(describedBy);
    if (!events.empty()) {
        info.eventType = events.front().eventType;
        info.eventCategory = events.front().category;
        info.eventClearLimit = events.front().clearLimit;
        info.eventLabelType = events.front().labelType;
    }
    if (event.schedule) {
        readSchedule(info, *event.schedule);
    }
    if (event.jewelRelease) {
        info.jewelEventReleased = true;
        info.eventFinishTime = event.jewelRelease->finishTime;
    }
    if (event.openRelease) {
        info.eventOpenReleased = true;
        // Opened in both ways it shows no end.
        info.eventFinishTime = event.jewelRelease ? 0 : event.openRelease->finishTime;
        info.sortNo = 0;
    }
    if (const auto bonus = m_bonuses.find(quest.questId, info.eventType)) {
        info.bonusId = bonus->bonusId;
        info.bonusIconFileName = bonus->iconFileName;
        info.bonusMiniIconFileName = bonus->miniIconFileName;
        info.bonusLinkUrl = textOrNothing(bonus->linkUrl);
        // Negative ends become 0, which hasBonus() and getFinishTime() read as no end.
        info.bonusFinishTime = std::max<int64_t>(bonus->finishTime, 0);
    }
    readProgress(info, m_progress.recordOf({m_areaId, quest.questId}));
    info.canReceiveJewel = info.clearCount < 1 && m_progress.canReceiveJewel(quest);
    return info;
}
