#pragma once

#include <string>
#include <vector>

#include "data/quest/QuestInfo.h"

// What lies in the menu of an area's map: a quest, the quests of an event, or events that belong
// together. The latter two open as menus of their own.
struct MapEntry {
    enum class Kind { Quest, Folder, Group };

    Kind kind = Kind::Quest;
    int id = 0;  // of the quest, the event or the group
    std::string title;
    std::string text;
    int iconColorId = 1;
    double sortKey = 0;
    // All that lie in it; at least one.
    std::vector<QuestInfo> quests;
    // Of a group.
    std::vector<MapEntry> events;

    bool holds(int questId) const;
    bool isNew() const;
    bool isClear() const;
    // When nothing in it is there any more; 0 for never.
    int64_t getEndTime() const;
    // What opens when it is chosen; nothing of a quest.
    std::vector<MapEntry> open() const;

    static MapEntry of(const QuestInfo& quest);
};

// Those that are there now, in the order of the menu.
std::vector<MapEntry> listMapEntries(const std::vector<QuestInfo>& quests);

// The special island has four menus.
enum class MapTab { Attention, Material, Event, Challenge };
constexpr MapTab kMapTabs[] = {MapTab::Attention, MapTab::Material, MapTab::Event,
                               MapTab::Challenge};

// By the category of the quest's event.
MapTab mapTabOf(const QuestInfo& quest);
// Without what the player hasn't come far enough for.
std::vector<QuestInfo> selectQuests(const std::vector<QuestInfo>& quests, MapTab tab);
