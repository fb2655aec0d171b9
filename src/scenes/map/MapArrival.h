#pragma once

#include <string>
#include <vector>

#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "scenes/map/MapEntry.h"

// The area whose map opens, and what the player sees there first. That depends on where he comes
// from, which stands in AreaMapSceneParameter.
struct MapArrival {
    int areaId = 0;
    std::string areaName;
    std::string bgm;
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
    static MapArrival create();
    // Where he left it.
    static MapArrival createResumed();

private:
    explicit MapArrival(int area);
    void comeFromWonQuest();
    void comeToVisit();
    // The event or group that a text has led him to.
    void lookFor(int eventId, int groupId);
    bool belongTogether(const QuestInfo& quest, const QuestInfo& next) const;
};
