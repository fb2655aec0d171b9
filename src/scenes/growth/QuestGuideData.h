#pragma once

#include <string>
#include <vector>

#include "data/quest/ChallengeState.h"

class EventStates;
class ServerObject;

// Quests that give a material, as one button: a single quest, an event or a folder of events.
class QuestGuideData {
public:
    enum KIND { KIND_QUEST = 0, KIND_EVENT = 1, KIND_EVENT_GROUP = 2 };

    // From the master data's list of such quests.
    QuestGuideData(const ServerObject& json, const EventStates& events);

    // Asked again when the player presses the button.
    bool isChallengeableForButtonSelected() const;

    std::string displayName;
    KIND kind = KIND_QUEST;
    int areaId = -1;
    int targetId = -1;  // of the quest, event or folder; -1 for the area as a whole
    CHALLENGE_STATE challengeState = CHALLENGE_STATE_UNKNOWN;

    bool cleared = false;  // all of the quests
    bool untried = false;  // every one
    int stamina = 0;       // of a single quest
    std::string tipImageFileName;
    bool inNormalArea = false;

private:
    struct Target {
        KIND kind;
        int areaId;
        int id;
        CHALLENGE_STATE state;
    };

    static Target findQuest(int areaId, const std::vector<int>& questIds,
                            const EventStates& events);
    static Target findEvent(int areaId, const std::vector<int>& eventIds,
                            const EventStates& events);
    static Target findEventGroup(int areaId, const std::vector<int>& groupIds,
                                 const EventStates& events);
    static Target find(KIND kind, int areaId, const std::vector<int>& ids,
                       const EventStates& events);

    void describeQuest();
    void describeEvents(const std::vector<int>& eventIds);
};
