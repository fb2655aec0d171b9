#include "scenes/map/MapEntry.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/event/MstEventGroupModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"

using Kind = MapEntry::Kind;

namespace {

bool isThere(const QuestInfo& quest) {
    return !quest.isEventQuest() || quest.isInEvent();
}

// The trainings are one event to the player.
bool belongTogether(int eventId, int other) {
    return eventId == other || (MstAreaModel::isSpecialTrainingQuest(eventId) &&
                                MstAreaModel::isSpecialTrainingQuest(other));
}

// By event, in the order in which they come; each quest without one by itself.
std::vector<MapEntry> listEvents(const std::vector<QuestInfo>& quests) {
    std::vector<MapEntry> entries;
    for (const QuestInfo& quest : quests) {
        if (!isThere(quest)) {
            continue;
        }
        const auto same = std::ranges::find_if(entries, [&quest](const MapEntry& entry) {
            return quest.isEventQuest() && belongTogether(quest.eventId, entry.quests[0].eventId);
        });
        if (same != entries.end()) {
            same->quests.push_back(quest);
        } else {
            entries.push_back(MapEntry::of(quest));
        }
    }
    for (MapEntry& entry : entries) {
        if (entry.quests.size() > 1) {
            entry.kind = Kind::Folder;
            entry.id = entry.quests[0].eventId;
            entry.title = QuestDataManager::getQuestEventTitle(entry.id);
            entry.text = QuestDataManager::getQuestEventRecommendInfo(entry.id);
            entry.iconColorId = entry.quests.back().iconColorId;
        }
    }
    return entries;
}

// Beginners find groups near the front.
double keyOfGroups() {
    constexpr int kExperienced = 100;
    return UserDataManager::getInstance().createUserData().getRank() < kExperienced ? 1.5 : 19.4;
}

MapEntry createGroup(const MstEventGroupModel& group) {
    return {.kind = Kind::Group,
            .id = group.eventGroupId,
            .title = group.name,
            .text = group.recommendInfo,
            .iconColorId = group.iconColorId,
            .sortKey = keyOfGroups()};
}

}  // namespace

// ---- entries
// ------------------------------------------------------------------------------------

MapEntry MapEntry::of(const QuestInfo& quest) {
    return {.id = quest.questId,
            .title = quest.questTitle,
            .text = quest.recommendInfo,
            .iconColorId = quest.iconColorId,
            .sortKey = static_cast<double>(quest.sortNo),
            .quests = {quest}};
}

bool MapEntry::holds(int questId) const {
    return std::ranges::count(quests, questId, &QuestInfo::questId) > 0;
}

bool MapEntry::isNew() const {
    return std::ranges::any_of(quests, &QuestInfo::isNew);
}

bool MapEntry::isClear() const {
    return std::ranges::all_of(quests, &QuestInfo::isClear);
}

int64_t MapEntry::getEndTime() const {
    int64_t end = 0;
    for (const QuestInfo& quest : quests) {
        if (quest.eventFinishTime <= 0) {
            return 0;
        }
        end = std::max(end, quest.eventFinishTime);
    }
    return end;
}

std::vector<MapEntry> MapEntry::open() const {
    if (kind == Kind::Group) {
        return events;
    }
    std::vector<MapEntry> entries;
    if (kind == Kind::Folder) {
        for (const QuestInfo& quest : quests) {
            if (isThere(quest)) {
                entries.push_back(of(quest));
            }
        }
    }
    return entries;
}

std::vector<MapEntry> listMapEntries(const std::vector<QuestInfo>& quests) {
    std::vector<MapEntry> entries;
    std::vector<MapEntry> groups;
    for (MapEntry& entry : listEvents(quests)) {
        const int eventId = entry.quests[0].eventId;
        const int groupId = eventId < 0 ? -1 : MstEventModel::getEventGroupId(eventId);
        if (groupId <= 0) {
            entries.push_back(std::move(entry));
            continue;
        }
        auto group = std::ranges::find(groups, groupId, &MapEntry::id);
        if (group == groups.end()) {
            const auto model = MstEventGroupModel::getEventGroupModel(groupId);
            if (!model) {
                entries.push_back(std::move(entry));
                continue;
            }
            groups.push_back(createGroup(*model));
            group = std::prev(groups.end());
        }
        std::ranges::copy(entry.quests, std::back_inserter(group->quests));
        group->events.push_back(std::move(entry));
    }
    std::ranges::move(groups, std::back_inserter(entries));
    std::ranges::stable_sort(entries, {}, &MapEntry::sortKey);
    return entries;
}

// ---- the special island
// -------------------------------------------------------------------------

MapTab mapTabOf(const QuestInfo& quest) {
    const std::string& category = quest.eventCategory;
    return category.starts_with(MstEventModel::CATEGORY_MATERIAL)    ? MapTab::Material
           : category.starts_with(MstEventModel::CATEGORY_CHALLANGE) ? MapTab::Challenge
                                                                     : MapTab::Event;
}

std::vector<QuestInfo> selectQuests(const std::vector<QuestInfo>& quests, MapTab tab) {
    using Unlock = MstUnlockLevelModel;
    const auto isOpen = [](Unlock::UNLOCK_CATEGORY category) {
        return TutorialContentLockUtility::isUnlockContentCategory(category);
    };
    const bool hasEvents = isOpen(Unlock::UNLOCK_CATEGORY_EVENT_QUEST);
    const bool hasChallenges = isOpen(Unlock::UNLOCK_CATEGORY_CHALLENGE_QUEST);
    std::vector<QuestInfo> selected;
    std::ranges::copy_if(quests, std::back_inserter(selected), [&](const QuestInfo& quest) {
        const MapTab own = mapTabOf(quest);
        if ((own == MapTab::Event && !hasEvents) || (own == MapTab::Challenge && !hasChallenges)) {
            return false;
        }
        return tab == MapTab::Attention ? quest.isAttentionQuest() || quest.eventOpenReleased
                                        : own == tab;
    });
    return selected;
}
