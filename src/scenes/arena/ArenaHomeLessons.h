#pragma once

#include <functional>

#include "scenes/arena/ArenaHomeLayer.h"

class ArenaHomeScene;
class RZNormalScene;

// What the arena's home teaches on the first visits. The server knows which lesson comes next; one
// that leads somewhere waits until the way is open.
class ArenaHomeLessons {
public:
    // To where lessons lead.
    struct Ways {
        std::function<void()> fightComputers;
        std::function<void()> fightRivals;
        std::function<void()> editCrews;
    };
    ArenaHomeLessons(ArenaHomeScene& screen, const ArenaHomeLayer& layer, Ways ways)
        : m_screen(screen), m_layer(layer), m_ways(std::move(ways)) {}

    // Before the news: tells that rivals can be fought from now on.
    void welcome(std::function<void()> then);
    // After the news: begins the lesson that is due. False without one.
    bool teach();

private:
    std::function<engine::Node*()> find(ArenaHomeLayer::Button button) const;
    void leadToComputers();
    void leadToCrews();
    void explainSeason();
    void leadToRivals();
    void explainShopAndGrades();
    void explainGrades();
    void finish(std::function<void()> then);

    ArenaHomeScene& m_screen;
    const ArenaHomeLayer& m_layer;
    const Ways m_ways;
};

// Over the notice of the first rival's match that he lost by leaving it.
void explainLostFight(RZNormalScene& screen);
