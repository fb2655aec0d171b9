#pragma once

#include <functional>
#include <vector>

#include "data/arena/ArenaChange.h"
#include "engine/Layer.h"
#include "ui/reward/ResultFilm.h"

// Tells how a phase or a season of the arena ended for the player: his rank, a grade that he never
// had before, and what he gets; film by film. It goes by itself and then calls, once.
class SeasonResult : public engine::Layer {
public:
    static SeasonResult* create(const ArenaChange& change, std::function<void()> done);
    bool init(const ArenaChange& change, std::function<void()> done);
    using Layer::init;

    void onEnter() override;

private:
    void next();

    // Made when their turn comes.
    std::vector<std::function<ResultFilm::Content()>> m_films;
    size_t m_shown = 0;
    std::function<void()> m_done;
};
