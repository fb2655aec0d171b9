/*
 * Turns one JSON entry about where a material is found into the data of a button: where it leads,
 * whether that can be played now, and which icon and progress marks it gets. The constructor reads
 * the ids, lets find() settle on one target with its state, and then reads the player's records
 * for that target. An event with a single open quest is narrowed to that quest, so kind, areaId
 * and targetId may differ from the JSON. A press of the button repeats the search for the stored
 * target with newly made event states.
 */
#include "scenes/growth/QuestGuideData.h"

#include <algorithm>
#include <set>

#include "data/quest/QuestDataManager.h"
#include "data/quest/QuestGates.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventGroupModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "scenes/growth/EventStates.h"
#include "ui/layout/material_guide.h"

namespace {

using masterdb3::MstQuest;
using Relation = MstEventQuestRelationModel;

// The number is padded to three digits: 7 gives areamap_info_box_007.png.
constexpr const char* kQuestIcon = "areamap_info_box_%03d.png";
constexpr const char* kGroupIcon = "eventfolder_info_box_%03d.png";

// One id or several.
std::vector<int> idsOf(const ServerObject& json, const char* name) {
    // If no list can be read, the member is taken as a single number, with -1 when there is none.
    // Negative ids are dropped below, so a missing member gives an empty result, which tells the
    // constructor to try the next name. An id of 0 is kept.
    std::vector<int64_t> ids = rizud::alt_json::readIds(json.member(name));
    if (ids.empty()) {
        ids.push_back(json.integer(name, -1));
    }
    std::erase_if(ids, [](int64_t id) { return id < 0; });
    return {ids.begin(), ids.end()};
}

std::vector<int> eventsOfGroup(int groupId) {
    return findRows<MstEventModel>(MstEventModel::EventGroupId == groupId)
        .all(&MstEventModel::eventId);
}

// The rows of these quests in these areas.
std::vector<MstQuest> questsOf(const std::vector<Relation>& relations) {
    // Filtering by quest id alone may bring in rows from other areas, so the pairs are kept as
    // well. With relations (area 1, quest 5) and (area 2, quest 6), a row for quest 5 in area 2
    // passes the query but is dropped by the pair.
    std::set<std::pair<int, int>> places;
    std::set<int> ids;
    for (const Relation& relation : relations) {
        places.emplace(relation.areaId, relation.questId);
        ids.insert(relation.questId);
    }
    auto quests = findRows<MstQuest>(MstQuest::QuestId.in(ids) && MstQuest::Enable == 1).all();
    std::erase_if(quests, [&](const MstQuest& quest) {
        return !places.contains({quest.areaId, quest.questId});
    });
    return quests;
}

}  // namespace

QuestGuideData::QuestGuideData(const ServerObject& json, const EventStates& events)
    : displayName(json.text("display_name")),
      areaId(static_cast<int>(json.integer("area_id", MstAreaModel::SPECIAL_AREA_ID))) {
    // Judged by the area from the JSON, before find() may put another one in areaId. Without an
    // area in the JSON the special one stands in, so this is false.
    inNormalArea = !MstAreaModel::isSpecialArea(areaId) &&
                   findRows<MstAreaModel>(MstAreaModel::AreaId == areaId).isExist();
    // The first member that yields ids decides the kind: folder, then event, then quest. If there
    // are none at all, the kind is a quest without ids, which stands for the whole area.
    std::vector<int> ids = idsOf(json, "event_folder_id");
    kind = KIND_EVENT_GROUP;
    if (ids.empty()) {
        ids = idsOf(json, "event_id");
        kind = KIND_EVENT;
    }
    if (ids.empty()) {
        ids = idsOf(json, "quest_id");
        kind = KIND_QUEST;
    }
    const Target target = find(kind, areaId, ids, events);
    kind = target.kind;
    areaId = target.areaId;
    targetId = target.id;
    challengeState = target.state;

    if (kind == KIND_QUEST) {
        describeQuest();
    } else {
        // By now the kind may have been narrowed, so an event that became a quest does not come
        // here.
        describeEvents(kind == KIND_EVENT ? std::vector{targetId} : eventsOfGroup(targetId));
    }
}

// A targetId of -1 becomes an empty list again, so an area is asked about as an area. Only the
// state of the result is used; the stored target stays as it is.
bool QuestGuideData::isChallengeableForButtonSelected() const {
    const std::vector<int> ids = targetId > 0 ? std::vector{targetId} : std::vector<int>();
    return find(kind, areaId, ids, EventStates()).state == CHALLENGE_STATE_OPEN;
}

QuestGuideData::Target QuestGuideData::find(KIND kind, int areaId, const std::vector<int>& ids,
                                            const EventStates& events) {
    return kind == KIND_QUEST   ? findQuest(areaId, ids, events)
           : kind == KIND_EVENT ? findEvent(areaId, ids, events)
                                : findEventGroup(areaId, ids, events);
}

// Tries the quests in the given order and stops at the first open one; if none is open, the last
// id stays as the target. Without ids the loop does nothing, the id stays -1 and the area's own
// state counts.
QuestGuideData::Target QuestGuideData::findQuest(int areaId, const std::vector<int>& questIds,
                                                 const EventStates& events) {
    Target target{KIND_QUEST, areaId, -1, CHALLENGE_STATE_UNKNOWN};
    if (questIds.empty()) {
        target.state =
            QuestDataManager::isOpenArea(areaId) ? CHALLENGE_STATE_OPEN : CHALLENGE_STATE_LOCKED;
    }
    const auto quests = findRows<MstQuest>(MstQuest::AreaId == areaId &&
                                           MstQuest::QuestId.in(questIds) && MstQuest::Enable == 1)
                            .all();
    const auto relations =
        findRows<Relation>(Relation::AreaId == areaId && Relation::QuestId.in(questIds)).all();
    // Built once for all the quests, before the loop asks about them one by one.
    const QuestGates gates(quests);
    for (const int questId : questIds) {
        std::vector<int> eventIds;
        for (const Relation& relation : relations) {
            if (relation.questId == questId) {
                eventIds.push_back(relation.eventId);
            }
        }
        target.id = questId;
        // A quest without events is not held back by any. Otherwise its events must be open before
        // its own gates are asked.
        target.state =
            eventIds.empty() ? CHALLENGE_STATE_OPEN : std::max(target.state, events.of(eventIds));
        if (target.state == CHALLENGE_STATE_OPEN) {
            const auto quest = std::ranges::find(
                quests, questId, [](const MstQuest& row) { return row.questId.value(); });
            // The query takes enabled quests only, so an id without a row here is unknown, even if
            // its event is open.
            target.state = quest == quests.end() ? CHALLENGE_STATE_UNKNOWN : gates.stateOf(*quest);
        }
        if (target.state == CHALLENGE_STATE_OPEN) {
            break;
        }
    }
    // Has the last word: outside the special areas, even an open quest counts as locked until the
    // area's scenario is finished.
    if (!MstAreaModel::isSpecialArea(areaId) &&
        !MstAreaMapScenarioModel::isAreaFinishedEnterScenario(areaId)) {
        target.state = CHALLENGE_STATE_LOCKED;
    }
    return target;
}

// Tries the events in order until one has something to play. Exactly one open quest takes the
// event's place as the target, with its own area; with two or more, the event itself is returned.
// An open event that has no relations to quests is returned as open.
QuestGuideData::Target QuestGuideData::findEvent(int areaId, const std::vector<int>& eventIds,
                                                 const EventStates& events) {
    Target target{KIND_EVENT, areaId, -1, CHALLENGE_STATE_UNKNOWN};
    for (const int eventId : eventIds) {
        target.id = eventId;
        target.state = std::max(target.state, events.of({eventId}));
        if (target.state != CHALLENGE_STATE_OPEN) {
            continue;
        }
        const auto relations = findRows<Relation>(Relation::EventId == eventId).all();
        if (relations.empty()) {
            return target;
        }
        const std::vector<MstQuest> quests = questsOf(relations);
        const QuestGates gates(quests);
        std::vector<Target> open;
        // The event's own state only served to get this far. From here its quests decide, and the
        // highest of their states is kept, so the order of the values in CHALLENGE_STATE matters.
        // If none is open, the search goes on with the next event.
        target.state = CHALLENGE_STATE_UNKNOWN;
        for (const MstQuest& quest : quests) {
            const CHALLENGE_STATE state = gates.stateOf(quest);
            target.state = std::max(target.state, state);
            if (state == CHALLENGE_STATE_OPEN) {
                open.push_back({KIND_QUEST, quest.areaId, quest.questId, state});
            }
        }
        if (!open.empty()) {
            return open.size() == 1 ? open.front() : target;
        }
    }
    return target;
}

// Takes the first folder whose events together count as open. The quests inside are not looked at,
// and the target always remains a folder.
QuestGuideData::Target QuestGuideData::findEventGroup(int areaId, const std::vector<int>& groupIds,
                                                      const EventStates& events) {
    Target target{KIND_EVENT_GROUP, areaId, -1, CHALLENGE_STATE_UNKNOWN};
    for (const int groupId : groupIds) {
        target.id = groupId;
        target.state = std::max(target.state, events.of(eventsOfGroup(groupId)));
        if (target.state == CHALLENGE_STATE_OPEN) {
            break;
        }
    }
    return target;
}

void QuestGuideData::describeQuest() {
    const auto record = findRows<UserQuestModel>(UserQuestModel::AreaId == areaId &&
                                                 UserQuestModel::QuestId == targetId)
                            .first();
    // A record without a clear sets neither flag: the quest was tried but not finished.
    cleared = record && record->clearCount > 0;
    untried = !record;
    // In a normal area the world map's icon is used and stamina stays 0; only other quests show
    // their own values.
    if (inNormalArea) {
        tipImageFileName = rzlayout::material_guide::QUEST_GUIDE_WORLD_MAP_ICON.getFilename();
    } else if (const auto quest = MstQuestModel::getQuestModel(targetId)) {
        tipImageFileName = formatText(kQuestIcon, quest->iconColorId.value());
        stamina = quest->stamina;
    }
}

void QuestGuideData::describeEvents(const std::vector<int>& eventIds) {
    const auto relations = findRows<Relation>(Relation::EventId.in(eventIds)).all();
    const std::vector<MstQuest> quests = questsOf(relations);
    const QuestGates gates(quests);
    const auto recordOf = [&](const Relation& relation) {
        return gates.recordOf({relation.areaId, relation.questId});
    };
    // all_of is true for an empty list, so events without quests have to be ruled out first.
    cleared = !relations.empty() && std::ranges::all_of(relations, [&](const Relation& relation) {
        return recordOf(relation) && recordOf(relation)->clearCount > 0;
    });
    // Without any relations this is true, so such events count as untried.
    untried = std::ranges::none_of(relations, recordOf);
    if (kind == KIND_EVENT_GROUP) {
        const auto group = MstEventGroupModel::getEventGroupModel(targetId);
        tipImageFileName = group ? formatText(kGroupIcon, group->iconColorId.value()) : "";
    } else if (!relations.empty()) {
        // One relation has to lend the event its icon, and the last of the query is taken. Its
        // quest may be absent from the rows, for instance when it is not enabled; then the file
        // name is empty.
        const Relation& last = relations.back();
        const auto quest = std::ranges::find_if(quests, [&](const MstQuest& row) {
            return row.areaId == last.areaId && row.questId == last.questId;
        });
        tipImageFileName =
            quest == quests.end() ? "" : formatText(kQuestIcon, quest->iconColorId.value());
    }
}
