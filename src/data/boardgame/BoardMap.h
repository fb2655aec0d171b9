#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

// What a spot of the board does to the ship that stops there. The numbers are the server's.
enum class SpotKind : int {
    Plain = 1,
    Treasure = 2,
    Stamina = 3,
    Gift = 4,
    BossOnTheWay = 5,
    LastBoss = 6,
    Buff = 7,
    Debuff = 8,
    PremiumGift = 9,
    Treasure2 = 10,
    IntruderCalled = 11,
    Plain2 = 12,
    RouteBlock = 13,  // closed until the intruder breaks it
    SuperGift = 14,
    Treasure3 = 15,
    Card1 = 16,
    Card2 = 17,
    Card3 = 18,
    Growing = 19,
};
bool isTreasure(SpotKind kind);
bool isGift(SpotKind kind);
bool isCard(SpotKind kind);

struct BoardSpot {
    int64_t id = 0;
    float x = 0;
    float y = 0;
    SpotKind kind = SpotKind::Plain;
    std::vector<int64_t> ways;  // to other spots that are there
    int questId = 0;
    int enemyCharacterId = 0;
    float enemyScale = 0;
    int64_t growthGroup = 0;
    // Of the effect that it brings into force.
    int status = 0;
    int value = 0;
    float coefficient = 0;
    std::vector<int> characterTypes;
};

// An area of the board game as the server draws it.
struct BoardMap {
    struct Thing {
        float x = 0;
        float y = 0;
        float scale = 0;
        std::string file;
    };
    struct Hand {
        std::vector<int64_t> cards;
        int64_t limit = 0;
        std::vector<int64_t> boosts;
    };

    // Nothing for a text that is no map.
    static std::optional<BoardMap> read(const std::string& text);

    // Null for one that isn't there.
    const BoardSpot* find(int64_t id) const;
    // The level of the growing spots, or 0 where nothing grows. "levels" come with a reply.
    int readGrowth(const std::map<int64_t, int>& levels) const;

    uint64_t userMapGameId = 0;
    int64_t startId = 0;
    int64_t lastBossId = 0;
    int islandId = 0;
    int lapLevel = 0;
    std::vector<BoardSpot> spots;
    std::vector<Thing> things;
    std::string far;
    std::string near;
    std::string music;
    Hand hand;
    int64_t growthGroup = 0;  // 0 where nothing grows
    std::map<int64_t, int> growthLevels;

private:
    std::map<int64_t, size_t> m_places;
};
