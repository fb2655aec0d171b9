#include "scenes/map/MapEntry.h"

#include <algorithm>
#include <ranges>

#include "data/colosseum/ColosseumScheduleManager.h"
#include "data/event/EventOpenDataManager.h"
#include "data/quest/ContentConditions.h"
#include "data/quest/QuestDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/MissingText.h"
#include "db/models/master/event/MstEventGroupModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/event_open.h"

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

// Sums up the entry's quests, as the player sees all of them together.
void describeQuests(MapEntry& entry) {
    entry.isNew = std::ranges::any_of(entry.quests, &QuestInfo::isNew);
    entry.isClear = std::ranges::all_of(entry.quests, &QuestInfo::isClear);
    const bool isEndless = std::ranges::any_of(
        entry.quests, [](int64_t end) { return end <= 0; }, &QuestInfo::eventFinishTime);
    entry.endTime = isEndless
                        ? 0
                        : std::ranges::max_element(entry.quests, {}, &QuestInfo::eventFinishTime)
                              ->eventFinishTime;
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
            entry.title = QuestDataManager::getQuestEventTitle(entry.quests[0].eventId);
            entry.text = QuestDataManager::getQuestEventRecommendInfo(entry.quests[0].eventId);
            entry.iconColorId = entry.quests.back().iconColorId;
            describeQuests(entry);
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
            .text = textOrNothing(group.recommendInfo),
            .iconColorId = group.iconColorId,
            .sortKey = keyOfGroups()};
}

}  // namespace

// ---- entries ------------------------------------------------------------------------------------

MapEntry MapEntry::of(const QuestInfo& quest) {
    return {.id = quest.questId,
            .title = quest.questTitle,
            .text = quest.recommendInfo,
            .iconColorId = quest.iconColorId,
            .sortKey = static_cast<double>(quest.sortNo),
            .quests = {quest},
            .isNew = quest.isNew,
            .isClear = quest.isClear(),
            .endTime = quest.eventFinishTime};
}

bool MapEntry::holds(int questId) const {
    return std::ranges::count(quests, questId, &QuestInfo::questId) > 0;
}

const QuestInfo& MapEntry::firstQuest() const {
    static const QuestInfo none;
    return quests.empty() ? none : quests[0];
}

std::vector<MapEntry> MapEntry::open() const {
    if (kind == Kind::Group) {
        return events;
    }
    std::vector<MapEntry> entries;
    if (kind == Kind::Champion) {
        bool isOpen = true;
        for (const QuestInfo& quest : quests) {
            MapEntry fight = of(quest);
            // Those of a colosseum that he has opened wait for him.
            fight.endTime = isOpenedByPlayer ? 0 : endTime;
            fight.characterId = static_cast<int>(quest.bossCharacterId);
            fight.floor = static_cast<int>(entries.size()) + 1;
            fight.isLastFloor = entries.size() + 1 == quests.size();
            fight.isLocked = !isOpen && !quest.isClear();
            isOpen = isOpen && quest.isClear();
            entries.push_back(std::move(fight));
        }
        return entries;
    }
    if (kind == Kind::Folder) {
        for (const QuestInfo& quest : quests) {
            if (isThere(quest)) {
                entries.push_back(of(quest));
                entries.back().isInFolder = true;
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
    if (groups.size() > 1) {
        // They stand in the order of their own table.
        const std::vector<MstEventGroupModel> order = MstEventGroupModel::getAllEventGroups();
        std::ranges::stable_sort(groups, {}, [&order](const MapEntry& group) {
            return std::ranges::find(order, group.id,
                                     [](const auto& row) { return int64_t{row.eventGroupId}; }) -
                   order.begin();
        });
    }
    for (MapEntry& group : groups) {
        describeQuests(group);
        entries.push_back(std::move(group));
    }
    std::ranges::stable_sort(entries, {}, &MapEntry::sortKey);
    return entries;
}

// ---- the colosseum ------------------------------------------------------------------------------

namespace {

struct OpenColosseum {
    ColosseumGroup group;
    int64_t endTime = 0;  // 0 for what each champion has of his own
    bool isOpened = false;
};

// Those that the player has opened first.
std::vector<OpenColosseum> findColosseums() {
    std::vector<OpenColosseum> colosseums;
    for (ColosseumGroup& group : EventOpenDataManager::getInstance().getOpenColosseumGroups()) {
        colosseums.push_back({.group = std::move(group), .isOpened = true});
    }
    if (const auto schedule = ColosseumScheduleManager::getInstance().createNowSchedule()) {
        for (const ColosseumGroup& group : schedule->groups) {
            colosseums.push_back({.group = group, .endTime = schedule->endTime});
        }
    }
    return colosseums;
}

int64_t endOf(const ColosseumBossData& boss, const OpenColosseum& colosseum) {
    return colosseum.isOpened ? boss.openFinishTime : colosseum.endTime;
}

}  // namespace

std::vector<MapEntry> listColosseums() {
    std::vector<MapEntry> entries;
    for (OpenColosseum& colosseum : findColosseums()) {
        setQuestBonus(colosseum.group);
        const std::vector<ColosseumBossData>& bosses = colosseum.group.bosses;
        MapEntry entry{.kind = Kind::Colosseum,
                       .id = colosseum.group.areaId,
                       .title = colosseum.group.title,
                       .sortKey = colosseum.isOpened ? 0 : 19.5,
                       .endTime = colosseum.endTime,
                       .isOpenedByPlayer = colosseum.isOpened};
        for (const ColosseumBossData& boss : bosses) {
            entry.championIds.push_back(static_cast<int>(boss.characterId));
        }
        entry.isNew = std::ranges::any_of(bosses, &ColosseumBossData::isUntried);
        entry.isClear = std::ranges::all_of(bosses, [](const ColosseumBossData& boss) {
            return boss.clearedCount == boss.questCount;
        });
        // The colosseum stays for as long as one of its champions.
        const auto last = std::ranges::max_element(bosses, {}, &ColosseumBossData::openFinishTime);
        if (colosseum.isOpened && last != bosses.end()) {
            entry.endTime = last->openFinishTime;
        }
        if (const ColosseumBossData* boss = findBossWithBonus(colosseum.group)) {
            entry.bonusIcon = boss->bonusIconFileName;
            entry.bonusMiniIcon = boss->bonusMiniIconFileName;
            entry.bonusEnd = std::max<int64_t>(boss->bonusFinishTime, 0);
        }
        entries.push_back(std::move(entry));
    }
    return entries;
}

std::vector<MapEntry> listChampions(int areaId, bool isOpenedByPlayer) {
    std::vector<MapEntry> champions;
    for (const OpenColosseum& colosseum : findColosseums()) {
        if (colosseum.group.areaId != areaId || colosseum.isOpened != isOpenedByPlayer) {
            continue;
        }
        for (const ColosseumBossData& boss : colosseum.group.bosses) {
            MapEntry champion{.kind = Kind::Champion,
                              .id = boss.id,
                              .title = boss.title,
                              .quests = QuestDataManager::getColosseumQuestList(
                                  areaId, boss.id, endOf(boss, colosseum)),
                              .isOpenedByPlayer = colosseum.isOpened,
                              .characterId = static_cast<int>(boss.characterId),
                              .x = boss.x,
                              .y = boss.y,
                              .scale = boss.scale,
                              .place = static_cast<int>(champions.size()),
                              .sequence = boss.sequence};
            if (!champion.quests.empty()) {
                describeQuests(champion);
                champion.isNew = boss.isUntried;
                champion.endTime = std::max<int64_t>(endOf(boss, colosseum), 0);
                const auto bonus = std::ranges::find_if(champion.quests, &QuestInfo::hasBonus);
                if (bonus != champion.quests.end()) {
                    champion.bonusEnd = std::max<int64_t>(bonus->bonusFinishTime, 0);
                }
                champions.push_back(std::move(champion));
            }
        }
        break;
    }
    // There is room for five.
    std::vector<MapEntry> placed;
    for (const size_t place : {3, 1, 0, 2, 4}) {
        if (place < champions.size()) {
            placed.push_back(champions[place]);
        }
    }
    return placed;
}

// ---- the special island -------------------------------------------------------------------------

std::vector<MapEntry> listOffers(const std::vector<QuestInfo>& quests) {
    std::vector<MapEntry> entries;
    for (const JewelOffer& offer : getJewelOffers()) {
        MapEntry entry{.kind = Kind::Offer,
                       .id = offer.jewelEventId,
                       .title = QuestDataManager::getQuestEventTitle(offer.eventId),
                       .quests = QuestDataManager::getEventQuests(offer.eventId),
                       .offer = offer};
        if (entry.quests.empty()) {
            continue;
        }
        entry.iconColorId = entry.quests.back().iconColorId;
        describeQuests(entry);
        entry.endTime = offer.finishTime;
        entry.isOpen = std::ranges::any_of(quests, [&offer](const QuestInfo& quest) {
            return quest.eventId == offer.eventId && quest.isInEvent();
        });
        entries.push_back(std::move(entry));
    }
    return entries;
}

MapTab mapTabOf(const QuestInfo& quest) {
    const std::string& category = quest.eventCategory;
    return category.starts_with(MstEventModel::CATEGORY_MATERIAL)    ? MapTab::Material
           : category.starts_with(MstEventModel::CATEGORY_CHALLANGE) ? MapTab::Challenge
                                                                     : MapTab::Event;
}

std::vector<MapEntry> listTab(const std::vector<QuestInfo>& quests,
                              const std::vector<MapEntry>& colosseums, MapTab tab) {
    using Unlock = MstUnlockLevelModel;
    const auto isOpen = [](Unlock::UNLOCK_CATEGORY category) {
        return ContentConditions::isMetOrUnlocked(category);
    };
    const bool hasEvents = isOpen(Unlock::UNLOCK_CATEGORY_EVENT_QUEST);
    const bool hasChallenges = isOpen(Unlock::UNLOCK_CATEGORY_CHALLENGE_QUEST);
    std::vector<QuestInfo> selected;
    std::ranges::copy_if(quests, std::back_inserter(selected), [&](const QuestInfo& quest) {
        const MapTab own = mapTabOf(quest);
        if ((quest.eventCategory.starts_with(MstEventModel::CATEGORY_EVENT) && !hasEvents) ||
            (own == MapTab::Challenge && !hasChallenges)) {
            return false;
        }
        return tab == MapTab::Attention ? quest.isAttentionQuest() || quest.eventOpenReleased
                                        : own == tab;
    });
    // The sort below keeps this order among entries with the same key.
    std::vector<MapEntry> entries;
    if (hasChallenges && (tab == MapTab::Challenge || tab == MapTab::Attention)) {
        std::ranges::copy_if(colosseums, std::back_inserter(entries),
                             [tab](const MapEntry& colosseum) {
                                 return tab == MapTab::Challenge || colosseum.isOpenedByPlayer;
                             });
    }
    const auto& library = EventOpenDataManager::getInstance();
    const bool isUsed = library.getOpenEventSize() + library.getOpenColosseumSize() > 0;
    if (hasChallenges && (tab == MapTab::Challenge || (tab == MapTab::Attention && isUsed))) {
        constexpr double kLast = 99;
        entries.push_back({.kind = Kind::Library,
                           .title = rzresource::event_open::SCENE_TITLE,
                           .sortKey = tab == MapTab::Attention ? kLast : 0});
    }
    std::ranges::move(listMapEntries(selected), std::back_inserter(entries));
    // A colosseum may have ended since the island was opened.
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    std::erase_if(entries, [now](const MapEntry& entry) {
        return entry.endTime > 0 && entry.endTime <= now;
    });
    std::ranges::stable_sort(entries, {}, &MapEntry::sortKey);
    return entries;
}
