#pragma once

#include <string>
#include <vector>

#include "data/quest/JewelOffers.h"
#include "data/quest/QuestInfo.h"

// What lies in the menu of an area's map: a quest, the quests of an event, or events that belong
// together. The latter two open as menus of their own, as the champions of a colosseum do, who each
// have a row of fights. A colosseum itself is another area.
struct MapEntry {
    enum class Kind { Quest, Folder, Group, Colosseum, Champion, Offer, Library };

    Kind kind = Kind::Quest;
    int64_t id = 0;  // of the quest, the event, the group, the area or the champion
    std::string title;
    std::string text;
    int iconColorId = 1;
    double sortKey = 0;
    // All quests in the entry; none are read for a colosseum.
    std::vector<QuestInfo> quests;
    // The events of a group.
    std::vector<MapEntry> events;
    bool isNew = false;
    bool isClear = false;
    // When nothing in it is there any more; 0 for never.
    int64_t endTime = 0;
    // A quest that came out of its event's folder.
    bool isInFolder = false;

    // ---- of the colosseum ----
    bool isOpenedByPlayer = false;
    int characterId = 0;
    // The champions of a colosseum.
    std::vector<int> championIds;
    std::string bonusIcon;
    int64_t bonusEnd = 0;  // 0 for never
    std::string bonusMiniIcon;
    // Where a champion stands in its hall; -1 for the usual places.
    int x = -1;
    int y = -1;
    double scale = -1;
    int place = 0;     // of a champion in his hall; the first one stands in front
    int sequence = 0;  // of a champion
    int floor = 0;     // of a fight, from 1
    bool isLastFloor = false;
    // Until the fight before is won.
    bool isLocked = false;

    // An event that jewels open. Its quests may be there anyway, by a schedule or the library.
    JewelOffer offer;
    bool isOpen = false;

    bool holds(int questId) const;
    // The first one, or an empty one.
    const QuestInfo& firstQuest() const;
    // What opens when it is chosen; nothing of a quest.
    std::vector<MapEntry> open() const;

    static MapEntry of(const QuestInfo& quest);
};

// Those that are there now, in the order of the menu.
std::vector<MapEntry> listMapEntries(const std::vector<QuestInfo>& quests);

// Whom the player can fight in an area of the colosseum; nobody while it is closed. The first of
// them stands in the middle.
std::vector<MapEntry> listChampions(int areaId, bool isOpenedByPlayer);
// The colosseums that are open, whether today or for this player. Looks at all of their fights.
std::vector<MapEntry> listColosseums();

// The events that jewels open, also those that he has opened often enough or sees among his quests.
std::vector<MapEntry> listOffers(const std::vector<QuestInfo>& quests);

// The special island has four menus.
enum class MapTab { Attention, Material, Event, Challenge };
constexpr MapTab kMapTabs[] = {MapTab::Attention, MapTab::Material, MapTab::Event,
                               MapTab::Challenge};

// By the category of the quest's event.
MapTab mapTabOf(const QuestInfo& quest);
// What lies in a tab, as far as the player has come. The colosseums are among the challenges.
std::vector<MapEntry> listTab(const std::vector<QuestInfo>& quests,
                              const std::vector<MapEntry>& colosseums, MapTab tab);
