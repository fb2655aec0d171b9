#pragma once

#include <functional>

#include "data/errand/BonusParser.h"
#include "data/trail/TrailGuides.h"
#include "data/trail/TrailMap.h"
#include "data/trail/TrailRun.h"

class RZHttpError;
class ServerObject;

// What comes next on the map of a trail.
struct TrailStep {
    enum Kind {
        // ---- seen, and ended by end() ----
        Boss,      // who waits at the goal, the first time in each event
        Overview,  // from the goal back to the start
        Walk,      // to the grid
        Guide,     // what a grid of this kind is
        Bonus,     // a character who gives something at once
        Gains,     // what the grid has brought
        Leave,     // from what stood there
        Lost,      // ends the run at the goal
        // ---- the player's turn ----
        Select,
        Reward,
        LevelChoice,
        // ---- asked of the server ----
        Arrive,
        StartQuest,
        Report,
        Finish,
        // ---- the map is left ----
        ArenaCall,
        CrewEditor,
        Cleared,
        Failed,
    };

    Kind kind = Select;
    int grid = 1;
    std::vector<int> choice = {};
    bool operator==(const TrailStep&) const = default;
};

// The rules of a run on the map. Whoever shows or does a step says when it is over. Without an
// answer from the server another one begins, over the map as it is read then.
class TrailWalk {
public:
    TrailWalk(TrailMap& map, TrailRun& run, TrailGuides& guides);

    const TrailStep& step() const { return m_step; }
    void end();
    // False without a way there.
    bool select(int grid);
    // In Reward which ones; in LevelChoice the one level.
    void choose(std::vector<int> indices);
    // The gifts are the player's already.
    void answered(const JsonTree& reply, std::vector<QuestResult::Bonus> gifts = {});
    void failed(const RZHttpError& error);

    struct Gains : TrailRun::Gains {
        std::vector<QuestResult::Bonus> gifts = {};  // of errands
        std::vector<int> flying = {};                // rewards that go to the effects and friends
    };
    const Gains& getGains() const { return m_gains; }

private:
    void go(TrailStep::Kind kind, std::vector<int> choice = {}) {
        m_step = {kind, m_grid->number, std::move(choice)};
    }
    void begin();
    void beginFight();
    void open();
    void offerRewards();
    void finish(std::vector<int> choice);
    void takeReport(const ServerObject& reply);
    void takeGains(const ServerObject& reply, std::vector<QuestResult::Bonus> gifts);
    void leave();

    TrailMap& m_map;
    TrailRun& m_run;
    TrailGuides& m_guides;
    TrailGrid* m_grid;  // where the crew stands
    TrailStep m_step;
    Gains m_gains;
    bool m_isLessonLost = false;
};
