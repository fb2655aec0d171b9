#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The quests of an island of the voyage. Each has levels of missions; whoever clears one has those
// below it, too, and a point for each.
struct VoyageLevel {
    int level = 0;
    std::string description;
    bool isCleared = false;
};

struct VoyageQuest {
    int areaId = 0;
    int questId = 0;
    std::string name;
    int battles = 0;
    int stamina = 0;
    int difficulty = 0;
    int64_t bossCharacterId = 0;
    int tryCount = 0;
    int clearedLevel = 0;
    bool isOpen = false;
    std::vector<VoyageLevel> levels;

    int getPoints() const;
    bool isComplete() const { return getPoints() == static_cast<int>(levels.size()); }
    // The first that isn't cleared, at most the last.
    size_t getNextLevel() const;
    // What clearing up to this one would bring.
    int getPointsUpTo(size_t level) const;
};

struct VoyageArea {
    int areaId = 0;
    std::string name;
    int difficulty = -1;  // at least so many stars; 0 and less isn't told
    std::vector<VoyageQuest> quests = {};

    // As the player stands now; nothing for what isn't in season.
    static std::optional<VoyageArea> load(int areaId, int64_t now);
    const VoyageQuest* find(int questId) const;
};

// The quest that began last, and how far the player was in it: its result tells what is new.
struct VoyageBefore {
    int questId = 0;
    int clearedLevel = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.questId);
        field(self.clearedLevel);
    }

    void save() const;
    static VoyageBefore load();
};
