/*
 * Works out when the stages of a run mini-game event are open and what an event needs for play.
 * The static getters start from an event id, find the event's row and answer with a neutral value
 * if there is none. Stage times are computed from the event's start and its schedule, not stored
 * for each stage.
 */
#include "db/models/master/rungame/MstRunGameEventModel.h"

#include "db/master/MstRunGameEnemy.h"
#include "db/master/MstRunGamePart.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "db/models/master/rungame/MstRunGameModel.h"
#include "db/models/master/rungame/MstRunGamePlacementModel.h"
#include "db/models/master/rungame/MstRunGameScheduleModel.h"
#include "framework/json/JsonText.h"

using masterdb9::MstRunGameEnemy;
using masterdb9::MstRunGamePart;
using rizud::alt_json::readIds;
using Model = MstRunGameEventModel;

// In seconds, like the time stamps it is added to.
static constexpr int64_t kWeek = 7 * 86400;
// From this value on, the objectType of a part is also the serverId of an enemy.
static constexpr int kFirstEnemy = 1000;  // parts below are no enemies

std::optional<Model> Model::findRunGameEventModelByEventId(int64_t eventId) {
    return findRows<Model>(ServerId == eventId).first();
}

// Stages count from 0: stage 0 starts with the event, and stage 2 starts 2 * 604800 = 1209600
// seconds later.
int64_t Model::getStageStart(int64_t stage) const {
    return startAt->timeStamp() + stage * kWeek;
}

// The schedule gives hours: with 48 of them, a stage ends 172800 seconds after its own start, and
// the rest of the week is closed.
int64_t Model::getStageEnd(int64_t stage) const {
    return getStageStart(stage) +
           MstRunGameScheduleModel::getPlayableHours(runGameScheduleId) * 3600;
}

int64_t Model::getStartDate(int64_t eventId, int64_t stage) {
    const auto event = findRunGameEventModelByEventId(eventId);
    return event ? event->getStageStart(stage) : 0;
}

int64_t Model::getEndDate(int64_t eventId, int64_t stage) {
    const auto event = findRunGameEventModelByEventId(eventId);
    return event ? event->getStageEnd(stage) : 0;
}

// An unknown event is never open; the check comes first because the stage times need the row.
bool Model::isPeriodHolding(int64_t eventId, int64_t stage, int64_t now) {
    const auto event = findRunGameEventModelByEventId(eventId);
    return event && isOpen(now, event->getStageStart(stage), event->getStageEnd(stage));
}

// Follows the ids from table to table: the event names placements, these name groups of parts,
// some parts are enemies, and each enemy has a character.
std::vector<int64_t> Model::getNeedCharacterIds(int64_t eventId) {
    const auto event = findRunGameEventModelByEventId(eventId);
    if (!event) {
        return {};
    }
    std::vector<int64_t> partGroupIds;
    for (const auto& placement :
         findRows<MstRunGamePlacementModel>(
             MstRunGamePlacementModel::ServerId.in(event->parsePlacementPatternIds()))
             .all()) {
        const std::vector<int64_t> ids = placement.parsePartGroupIds();
        partGroupIds.insert(partGroupIds.end(), ids.begin(), ids.end());
    }
    // A part with objectType 1003 leads to the enemy with serverId 1003, while one with 999 is
    // left out.
    const std::vector<int64_t> enemyIds =
        findRows<MstRunGamePart>(MstRunGamePart::GroupId.in(partGroupIds) &&
                                 MstRunGamePart::ObjectType >= kFirstEnemy)
            .all(&MstRunGamePart::objectType);
    // Two enemies with the same character put its id in the list twice, as nothing here removes
    // duplicates.
    std::vector<int64_t> characterIds;
    for (const auto& enemy :
         findRowsInOrder<MstRunGameEnemy>(&MstRunGameEnemy::serverId, enemyIds)) {
        characterIds.push_back(enemy.characterId);
    }
    return characterIds;
}

// Goes through the event to its course. An unknown event and a missing course both give an empty
// list.
std::vector<std::string> Model::getBackgroundPrefixes(int64_t eventId) {
    const auto event = findRunGameEventModelByEventId(eventId);
    const auto course =
        event ? findRows<MstRunGameModel>(MstRunGameModel::ServerId == event->runGameId).first()
              : std::nullopt;
    return course ? course->getBackgroundPrefixes() : std::vector<std::string>();
}

int64_t Model::getShareMessageGroup(int64_t eventId) {
    return findRows<Model>(ServerId == eventId).first(&Model::runGameShareMessageGroup, -1);
}

int Model::getRankConditionGroup(int64_t eventId) {
    return findRows<Model>(ServerId == eventId).first(&Model::runGameRankConditionGroup, -1);
}

std::vector<int64_t> Model::parsePlacementPatternIds() const {
    return readIds(runGamePlacementPatternIdsJson);
}

std::vector<int64_t> Model::parseComboRateIds() const {
    return readIds(runGameComboRateIdsJson);
}
