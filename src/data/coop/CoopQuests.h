#pragma once

#include <string>
#include <vector>

#include "data/quest/QuestInfo.h"

class CoopEvent;

// A quest for two in its list.
struct CoopQuest {
    enum class Mark { None, New, Cleared };

    QuestInfo info;
    bool isOfEvent = false;
    int displayCharacterId = 0;
    int stones = 0;
    bool isOpen = false;
    Mark mark = Mark::None;
};

// Quests that are offered together for a time.
struct CoopQuestGroup {
    int64_t id = 0;
    std::string banner;
    int64_t startAt = 0;
    std::vector<CoopQuest> quests;
};

// All that there is to play now, and how far the player may go.
struct CoopQuests {
    std::vector<CoopQuest> main;
    std::vector<CoopQuestGroup> groups;

    static CoopQuests read(const CoopEvent& event, int64_t now);

    // A group has begun since the player looked at them last.
    bool hasNewGroup() const;
    void noteSeen() const;

private:
    int64_t getNewestStart() const;
};
