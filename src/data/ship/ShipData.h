#pragma once

#include <cstdint>
#include <optional>
#include <string>

// A ship as screens show it: one that the player has, or one that only the master data know.
struct ShipData {
    // Nothing for a ship that the player doesn't have.
    static std::optional<ShipData> createHold(uint64_t uniqueId);
    // At its first level.
    static ShipData createMaster(int shipId);

    uint64_t uniqueId = 0;  // 0 for a ship that is not the player's
    int shipId = -1;
    std::string name;
    std::string subName;
    std::string description;

    int level = 1;
    int maxLevel = -1;
    // From there on levels take super ship parts.
    int normalMaxLevel = -1;
    // Its skill is another one for a while.
    bool hasEffectSchedule = false;

    enum STATUS { STATUS_STAMINA, STATUS_ATTACK, STATUS_HEALING, STATUS_COUNT };
    // What modifications have added.
    struct Modification {
        int rank = 0;
        int buff = 0;
    };
    Modification modifications[STATUS_COUNT];

    // What good modifications add to its effect, in two phases.
    int boostPhase = 0;  // the one that is reached
    std::string boostPhase1Description;
    std::string boostPhase2Description;

    std::string getShipFullName() const { return subName.empty() ? name : name + " " + subName; }
    bool isLevelMax() const { return level >= maxLevel; }
    bool isEnabledMod() const { return maxLevel > normalMaxLevel + 1; }
    bool canMod() const { return isLevelMax() && isEnabledMod(); }
};
