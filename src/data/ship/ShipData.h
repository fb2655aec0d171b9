#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

// A ship as screens show it: one that the player has, or one that only the master data know.
struct ShipData {
    // Nothing for a ship that the player doesn't have, or that the master data don't know yet. 0
    // stands for the ship that he has from the start.
    static std::optional<ShipData> createHold(uint64_t uniqueId);
    // All of them, by kind and age.
    static std::vector<ShipData> createAllHold();
    // With the effect of its first level, or of its highest one.
    static ShipData createMaster(int shipId);
    static ShipData createMasterMaxLevel(int shipId);

    uint64_t uniqueId = 0;  // 0 for a ship that is not the player's
    int shipId = -1;
    std::string name;
    std::string subName;
    std::string description;

    int level = 1;
    int maxLevel = -1;
    // From there on levels take super ship parts.
    int normalMaxLevel = -1;
    // What it does for a crew, now and at its highest level.
    std::string effect;
    std::string maxEffect;
    // Until then its effect is another one; 0 when there is no such time.
    int64_t effectEndAt = 0;

    struct Parts {
        int normal = 0;
        int super = 0;
    };
    // What the step from a level to the next one takes.
    std::map<int, Parts> requiredParts;
    // For that many levels from the current one on.
    Parts getPartsForLevels(int levels) const;

    enum STATUS { STATUS_STAMINA, STATUS_ATTACK, STATUS_HEALING, STATUS_COUNT };
    // What modifications have added.
    struct Modification {
        int rank = 0;
        int buff = 0;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            field(self.rank);
            field(self.buff);
        }
    };
    Modification modifications[STATUS_COUNT];
    // The help that modifications bring after a while: how far it is, and which.
    int modHelpPercentage = 0;
    int modHelpPhase = 1;

    // What good modifications add to its effect, in two phases.
    int boostPhase = 0;  // the one that is reached
    std::string boostPhase1Description;
    std::string boostPhase2Description;

    std::string getShipFullName() const { return subName.empty() ? name : name + " " + subName; }
    bool isLevelMax() const { return level >= maxLevel; }
    bool isEnabledMod() const { return maxLevel > normalMaxLevel + 1; }
    bool canMod() const { return isLevelMax() && isEnabledMod(); }
};
