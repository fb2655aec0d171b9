/*
 * Keeps the player's tries, clears and last cleared deck in rows found by area and quest id. Lists
 * from the server come in through insertFromJson(), which adds rows without looking for old ones;
 * findAreas() and removeRepeated() then put areas and repeats in order. Later changes go through
 * save(), addClear() and setClearedDeck(), which reuse a row if there is one. The queries treat a
 * quest without a row as neither tried nor cleared, and some also consult the master data for its
 * limits or whether it repeats.
 */
#include "db/models/user/UserQuestModel.h"

#include <algorithm>
#include <limits>
#include <set>

#include "db/master/MstQuest.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/quest/MstTrialDeckModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

using litesql::select;
using masterdb3::MstQuest;

namespace {

constexpr int kHighestStrictClearLimit = 4;
// Of quests that are newer than the master data.
constexpr int kUnknownArea = std::numeric_limits<int>::max();

litesql::DataSource<UserQuestModel> questOf(QuestKey key) {
    return select<UserQuestModel>(UserQuestModel::AreaId == key.areaId &&
                                  UserQuestModel::QuestId == key.questId);
}

std::optional<MstQuest> masterOf(int questId) {
    return select<MstQuest>(MstQuest::QuestId == questId).first();
}

// Limits from 1 to 4 are strict; 0 and 5 are not.
bool isStrict(int clearLimit) {
    return clearLimit >= 1 && clearLimit <= kHighestStrictClearLimit;
}

}  // namespace

// Overwrites the counts and times with the server's, but leaves the area, the quest id,
// clearTimestamp and the deck alone: those are up to the callers.
void UserQuestModel::setCounts(yajl_val userQuest) {
    const ServerObject json(userQuest);
    clearCount = json.integer("clear_counter");
    tryCount = json.integer("counter");
    clearCountPerDay = json.integer("clear_counter_per_day");
    clearLimitCount = json.integer("clear_limit_counter");
    lastStartedTimestamp = json.time("last_started_at");
    lastClearStartedTimestamp = json.time("last_cleared_started_at");
    clearedVoyageQuestMissionLevel = json.integer("cleared_voyage_quest_mission_level");
    insertTimestamp = json.time("created_at");
    updateTimestamp = json.time("updated_at");
}

void UserQuestModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    // A missing id reads as -1 and is dropped together with 0 and other negative ids.
    const int questId = static_cast<int>(json.integer("quest_id", -1));
    if (questId <= 0) {
        return;
    }
    const auto master = masterOf(questId);
    UserQuestModel model;
    // The largest int stands in for an area that can't be looked up yet. It also keeps such rows
    // out of createAdvanceClearedUserQuest(), which asks for areas up to a given one.
    model.areaId = master ? master->areaId.value() : kUnknownArea;
    model.questId = questId;
    model.setCounts(entry);
    model.lastClearedDeckJson = json.text("last_cleared_deck_json");
    model.update();
}

// Looks again for the quests stored without an area. Those that the master data still lacks stay
// as they are and are tried at the next call.
void UserQuestModel::findAreas() {
    for (UserQuestModel& quest : select<UserQuestModel>(AreaId == kUnknownArea).all()) {
        if (const auto master = masterOf(quest.questId)) {
            quest.areaId = master->areaId.value();
            quest.update();
        }
    }
}

// Goes through the rows from the most clears to the fewest and keeps the first of each key. With 3
// clears in one row and 1 in another for the same quest, the row with 3 enters the set and the
// other is deleted by its own Id. The area is part of the key, so a row still in kUnknownArea is
// no repeat of one whose area is known.
void UserQuestModel::removeRepeated() {
    std::set<QuestKey> known;
    for (const UserQuest& quest : select<UserQuest>().orderByDescending(ClearCount).all()) {
        if (!known.insert({quest.areaId, quest.questId}).second) {
            litesql::deleteFrom<UserQuest>(Id == quest.id);
        }
    }
}

// Prefers the row with the most clears if the quest has several. The key is set in any case
// because a new row has none yet; nothing is stored until the caller updates.
UserQuestModel UserQuestModel::rowOf(QuestKey key) {
    UserQuestModel quest = questOf(key).orderByDescending(ClearCount).firstOrNew();
    quest.areaId = key.areaId;
    quest.questId = key.questId;
    return quest;
}

void UserQuestModel::save(QuestKey key, yajl_val userQuest) {
    UserQuestModel quest = rowOf(key);
    // Has to be read before setCounts() replaces the count. Going from 0 to 1 sets clearTimestamp
    // to the device's present second, while going from 1 to 2 leaves the first clear's time in
    // place.
    const bool wasCleared = quest.clearCount > 0;
    quest.setCounts(userQuest);
    if (!wasCleared && quest.clearCount > 0) {
        quest.clearTimestamp = UtilityForDateTime::getCurrentSecond();
    }
    quest.update();
}

// Raises only the total and, at the first clear, sets clearTimestamp. The counts per day and for
// the limit stay, and the next save() replaces the total with the server's.
void UserQuestModel::addClear(QuestKey key) {
    UserQuestModel quest = rowOf(key);
    if (quest.clearCount < 1) {
        quest.clearTimestamp = UtilityForDateTime::getCurrentSecond();
    }
    quest.clearCount = quest.clearCount + 1;
    quest.update();
}

// The stored count belongs to the day on which the last cleared try started. With 3 clears from
// yesterday the answer is 0 today, though the row still says 3.
int UserQuestModel::getClearCountToday(int64_t now) const {
    return UtilityForDateTime::isSameDay(lastClearStartedTimestamp->timeStamp(), now)
               ? clearCountPerDay.value()
               : 0;
}

int UserQuestModel::getClearCount(bool isRepeatable, int64_t now) const {
    // One that was never cleared has no clears today either.
    return isRepeatable && clearCount > 0 ? getClearCountToday(now) : clearCount.value();
}

// For a quest that doesn't repeat, the larger of the two counters decides: 2 clears and a limit
// counter of 5 count as 5.
int UserQuestModel::getClearCountOfLimit(bool isRepeatable, int64_t now) const {
    return isRepeatable && clearCount > 0 ? getClearCountToday(now)
                                          : std::max(clearCount.value(), clearLimitCount.value());
}

bool UserQuestModel::isClearQuest(QuestKey key) {
    const auto quest = questOf(key).first();
    return quest && quest->clearCount > 0;
}

// Needs the master record to know whether the quest repeats, so a quest missing there counts as 0
// even if it has a row.
int UserQuestModel::getClearCountQuest(QuestKey key, int64_t now) {
    const auto master = masterOf(key.questId);
    const auto quest = questOf(key).first();
    return master && quest ? quest->getClearCount(master->repeatable, now) : 0;
}

// A single try isn't enough: the answer turns true from the second try on and false again with the
// first clear.
bool UserQuestModel::isTriedAndNotCleared(QuestKey key) {
    const auto quest = questOf(key).first();
    return quest && quest->tryCount >= 2 && quest->clearCount == 0;
}

// The area weighs more than the quest id: with quest 9 cleared in area 1 and quest 3 in area 2,
// the answer is quest 3. Within an area the highest id wins.
std::optional<UserQuestModel> UserQuestModel::createAdvanceClearedUserQuest(int areaId) {
    return select<UserQuestModel>(AreaId <= areaId && ClearCount > 0)
        .orderByDescending(AreaId)
        .orderByDescending(QuestId)
        .first();
}

// Loads the rows of all the areas with one query and indexes them by quest id, so that the loop
// over the bosses needs no further queries. A boss's quest outside areaIds is therefore counted as
// one without a row.
std::map<int64_t, UserQuestModel::BossClearInfo> UserQuestModel::getBossClearInfos(
    const std::vector<int64_t>& areaIds,
    const std::map<int64_t, std::vector<int64_t>>& bossQuestIds) {
    std::map<int64_t, UserQuest> quests;
    for (const UserQuest& quest : select<UserQuest>(AreaId.in(areaIds)).all()) {
        quests.insert_or_assign(quest.questId, quest);
    }
    std::map<int64_t, BossClearInfo> infos;
    for (const auto& [boss, questIds] : bossQuestIds) {
        // Creates the entry even if none of the boss's quests has a row, so every boss passed in
        // is in the answer.
        BossClearInfo& info = infos[boss];
        info.questCount = static_cast<int>(questIds.size());
        for (const int64_t id : questIds) {
            if (const auto quest = quests.find(id); quest != quests.end()) {
                // Adds 1 for a cleared quest, however often it was cleared. Of three quests, one
                // with 2 tries and 1 clear and two without rows give questCount 3, clearedCount 1
                // and isUntried false.
                info.clearedCount += quest->second.clearCount > 0;
                info.isUntried &= quest->second.tryCount <= 0;
            }
        }
    }
    return infos;
}

bool UserQuestModel::hasClearedDeck() const {
    // "NULL" is a missing value.
    return !lastClearedDeckJson->empty() && lastClearedDeckJson != "NULL";
}

bool UserQuestModel::isExistClearedDeck(QuestKey key) {
    const auto quest = questOf(key).first();
    return quest && quest->hasClearedDeck();
}

// Looks by quest id alone, in whatever area the row is, so it also finds quests whose area is
// still unknown.
bool UserQuestModel::isExistClearedDeck(int questId) {
    const auto quest = select<UserQuestModel>(QuestId == questId).first();
    return quest && quest->hasClearedDeck();
}

// A quest without a row gets one here. In an existing row only the deck changes, not the counts.
void UserQuestModel::setClearedDeck(QuestKey key, const std::string& deckJson) {
    auto quest = questOf(key).firstOrNew();
    quest.areaId = key.areaId;
    quest.questId = key.questId;
    quest.lastClearedDeckJson = deckJson;
    quest.update();
}

// Every condition must hold: a special or colosseum area, a known master record, no strict limit
// of clears and no trial quest.
bool UserQuestModel::isEnabledLastClearedDeck(QuestKey key) {
    const auto master = masterOf(key.questId);
    if ((!MstAreaModel::isSpecialArea(key.areaId) && !MstAreaModel::isColosseumArea(key.areaId)) ||
        !master || isStrict(master->clearLimit) || MstTrialDeckModel::isTrialQuest(key.questId)) {
        return false;
    }
    const auto events =
        MstEventModel::getRecords(MstEventQuestRelationModel::getEventIdByQuestId(key.questId));
    // A quest outside events passes; otherwise the first event's limit must not be strict either.
    return events.empty() || !isStrict(events.front().clearLimit);
}
