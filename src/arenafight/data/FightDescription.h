#pragma once

#include <bitset>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "arenafight/data/Effect.h"
#include "arenafight/data/Teams.h"
#include "data/arena/FightType.h"
#include "data/arena/FighterLog.h"

namespace arenafight {

constexpr int COLUMNS = 14;
constexpr int ROWS = 6;

// Columns and rows count from 1: to the right, and towards the viewer.
struct Cell {
    int column = 0;
    int row = 0;

    bool isOnGrid() const { return column >= 1 && column <= COLUMNS && row >= 1 && row <= ROWS; }
    bool operator==(const Cell&) const = default;
};

enum class BehaviourKind { Attack = 0, OwnFactor = 1, Light = 2 };

// One thing that a fighter does in turn: an act of his own, or else an attack.
struct Behaviour {
    std::string name;
    std::string icon;
    int kind = static_cast<int>(BehaviourKind::OwnFactor);
    float factor = 1;
    std::vector<Effect> effects;
};

struct FighterDescription {
    FighterId id = NOBODY;
    int position = 0;
    Cell start;

    int characterId = 0;
    int groupId = 0;
    int attribute = 0;
    int type = 0;
    int subType = 0;
    int style = 0;
    std::vector<int> tags;

    int health = 1;
    int attack = 0;
    int restoration = 0;
    int armour = 0;
    int speed = 0;
    int unitSize = 2;
    int reach = 0;
    int turns = 1;

    std::shared_ptr<const Skill> activeSkill;
    std::shared_ptr<const Skill> superSkill;
    std::shared_ptr<const Skill> passiveSkill;
    std::vector<std::shared_ptr<const Skill>> abilities;
    int targetType = 3;
    std::vector<Behaviour> behaviours;

    // Everything below is only to be seen.
    int combo = 0;
    std::string tapDifficulty;
    std::string motionPrefix;
    std::string formPrefix;
    int form = -1;
    std::string hitEffect;
    std::string hitTexture;
    std::vector<std::string> hitSounds;
    int level = 0;
    int rarity = 0;
};

struct TeamDescription {
    // At most five on the field, by place, and three in reserve.
    std::vector<FighterDescription> field;
    std::vector<FighterDescription> reserves;
    std::optional<FighterDescription> captain;
    // What the captain brings along from the fights before.
    std::optional<FighterLog> captainLog;

    std::string nickname;
    std::string achievement;
    int startRanking = 0;
    bool hasStrengthChanged = false;  // on the way to this fight
};

enum class FightRule { Extermination = 1, Majority = 2, Survival = 8 };

struct StageDescription {
    int rule = 0;
    int limitTicks = 0;
    int warningTicks = 0;
    int targetNumber = 0;
    std::vector<Effect> effects;
    // Which cells exist: by column, then row.
    std::bitset<COLUMNS * ROWS> cells;

    // Only to be seen and heard.
    int number = 0;
    std::string ruleText;
    std::string effectText;
    std::string warningText;
    std::string background;
    std::string distantView;
    std::string foreground;
    std::string screenEffect;
    std::string music;
    std::string lastMusic;

    bool is(FightRule kind) const { return rule == static_cast<int>(kind); }
};

// All that the server tells of a fight. One description gives one fight.
struct FightDescription {
    int64_t battleId = 0;
    FightType battleType{};
    uint32_t seed = 0;
    StageDescription stage;
    PerTeam<TeamDescription> teams;

    // Nothing when it can't be fought.
    static std::optional<FightDescription> read(const std::string& text);
};

size_t indexOf(const Cell& cell);

}  // namespace arenafight
