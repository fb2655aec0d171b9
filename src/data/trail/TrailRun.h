#pragma once

#include <array>
#include <map>
#include <vector>

#include "data/trail/TrailEffect.h"
#include "data/trail/TrailGrid.h"
#include "data/trail/TrailMap.h"
#include "db/models/AccountCache.h"

// What the player may take on a grid.
struct TrailChoice {
    struct Announcement {
        TrailEffect effect;
        int picture = 0;
    };

    int most = 0;
    std::vector<bool> canTake = {};  // by reward
    std::vector<Announcement> announcements = {};
};

// What a run on a trail has gathered so far, from the server's figures and from what each grid gave
// since. It outlives the battles on the way.
class TrailRun final : AccountCache {
public:
    using Boosts = std::array<int, 5>;  // by attribute

    static TrailRun& getInstance();

    // ---- whether the crew that the player sees belongs to a run ----
    bool isUnderWay() const { return m_isUnderWay; }
    void setUnderWay() { m_isUnderWay = true; }
    // Nothing of it is left. The server still knows where the crew stands.
    void forget() { empty(); }

    // ---- as the map opens ----
    void take(yajl_val bonuses);
    // Brings the effects up to date with the grids that were done after they came.
    void compare(const TrailMap& map);
    const TrailMap::Levels& getBeatenLevels() const { return m_beatenLevels; }
    int getBeatenLevel(const TrailGrid& grid) const;  // 0 for none

    // ---- friends, food and effects ----
    int getFriendship(int characterEventId) const {
        return valueOf(m_friendship, characterEventId);
    }
    int getFood(int characterEventId) const { return valueOf(m_food, characterEventId); }
    const std::vector<TrailEffect>& getEffects() const { return m_effects; }
    void addSpecialBonus() { m_effects.push_back(TrailEffect::specialBonus()); }
    // Whether there is enough food for his second event.
    bool isHungry(int characterEventId) const;

    // ---- on a grid ----
    // The levels as the player fights them: effects raise the boss.
    std::vector<int> getLevels(const TrailGrid& grid) const;
    int getLevel(const TrailGrid& grid, int offered) const;
    TrailChoice getChoice(const TrailGrid& grid) const;
    // The grid is done, and with it the effects that worked there.
    void useUp(const TrailGrid& grid);

    struct Gains {
        int friendship = 0;
        bool isLevelUp = false;
        Boosts boosts{};
        std::vector<TrailEffect> effects = {};  // that are announced to the player
    };
    // What counts for the run; goods are the player's with the reply.
    Gains credit(const std::vector<TrailReward>& rewards);

    int selectedLevel = 0;
    // Of the boss, from the quest's result: ids of rows. They are the player's already.
    std::vector<int64_t> bossRewards;

private:
    static int valueOf(const std::map<int, int>& values, int key) {
        const auto value = values.find(key);
        return value == values.end() ? 0 : value->second;
    }
    void empty() override;
    void addStatues(int64_t statueId, int count, Gains& gains);

    bool m_isUnderWay = false;
    // By the event of the character.
    std::map<int, int> m_friendship;
    std::map<int, int> m_food;
    std::vector<TrailEffect> m_effects;
    TrailMap::Levels m_beatenLevels;
};
