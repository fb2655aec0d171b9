#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// What a run goes through, and by which rules. A course of its own is built in; an event replaces
// what it has.
struct RunCourse {
    // What a part of a group is, besides the ids of enemies.
    enum Part { NarrowHole = 1, WideHole = 2, Coin = 3, Meat = 4, Treasure = 5 };

    struct Enemy {
        int id = 0;
        int characterId = 0;
        int nextDifficulty = 0;  // 1 or more for a boss
        float rate = 1;
        bool changesLane = false;

        bool isBoss() const { return nextDifficulty >= 1; }
    };
    struct Group {
        struct Place {
            int x = 0;
            int y = 0;
            int type = 0;
        };
        int id = 0;
        std::vector<Place> parts = {};
    };
    // Groups that come towards the runner together.
    struct Pattern {
        enum Category { Normal = 0, MeatComes = 1, FirstBoss = 11 };

        int64_t id = 0;
        std::vector<int64_t> difficulties = {};
        int category = Normal;
        int neededDefeats = 0;
        int length = 0;
        std::vector<int64_t> groups = {};
        int weight = 1;
    };
    struct ComboRate {
        int least = 0;
        int greatest = 0;
        float rate = 1;
    };

    // Enemies that can't be shown are left out.
    static RunCourse load(int64_t eventId, const std::function<bool(int characterId)>& isShown);

    const Enemy* findEnemy(int id) const;
    // Null when no bonus holds.
    const ComboRate* findRate(int combo) const;

    // ---- the runner ----
    float jumpPower = 8;
    float fallPower = 0.5f;
    float doubleJumpSpeed = 3;
    float attackDistance = 100;
    float collisionDistance = 16;
    // ---- speed and points ----
    float baseSpeed = 3;
    float mostSpeed = 2;
    int speedUpScore = 20000;
    int perfectScore = 500;
    int greatScore = 300;
    int goodScore = 100;
    int perfectFrames = 5;
    int greatFrames = 10;
    int coinScore = 200;
    int treasureScore = 2000;
    // ---- in seconds ----
    int time = 60;
    float penalty = 2;
    float stop = 0.5f;
    float protection = 1;
    float pause = 0.5f;  // between patterns
    // ---- meat ----
    int meatAfter = 15;
    int meatUntil = 30;
    int meatRecovery = 10;
    int mostMeat = 10;

    std::vector<Enemy> enemies = {};
    std::vector<Group> groups = {};
    std::vector<Pattern> patterns = {};
    std::vector<ComboRate> comboRates = {{0, 9999, 1}};
    std::vector<std::string> backgrounds = {"quest_map_002", "quest_map_170",
                                            "quest_map_special_otoko"};  // by difficulty

private:
    void buildIn();
};
