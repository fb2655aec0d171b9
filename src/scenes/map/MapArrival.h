#pragma once

#include <string>
#include <vector>

#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "scenes/map/MapEntry.h"
#include "ui/scene/MapGoal.h"

// The area whose map opens, and what the player sees there first. That depends on where he comes
// from.
struct MapArrival {
    int areaId = 0;
    std::string areaName;
    std::string bgm;
    int backgroundId = 0;  // of the special island during an event
    std::vector<QuestInfo> quests;
    std::vector<MapEntry> champions;   // only in a colosseum
    std::vector<MapEntry> colosseums;  // only on the special island
    int questId = 0;                   // where the menu opens
    std::vector<AreaMapScenarioData> stories;
    // He was somewhere else before, not in a quest of this area.
    bool isVisit = false;
    // What he looks for must be opened with jewels first.
    bool isForSale = false;
    // A stronger enemy lies in wait; -1 for nobody.
    int extraQuestId = -1;
    // What he has won waits for him on the world map.
    bool goesOnToWorldMap = false;

    MapArrival() = default;
    // A folder of quests may be open in the menu.
    MapArrival(const MapGoal& goal, bool isFolderOpen);

private:
    void listPlaces(bool isColosseumOpened);
    void comeFromWonQuest(bool isFolderOpen);
    void comeToVisit(const std::vector<int>& others);
    // The event or group that a text has led him to.
    void lookFor(int eventId, int groupId);
    bool isOfSameChampion(const QuestInfo& quest, const QuestInfo& next) const;
};
