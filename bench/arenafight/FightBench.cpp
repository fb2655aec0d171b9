// Who skips a fight of the arena computes a hundred ticks in each frame: two full teams with all
// that makes them slow are to stay below 3 ms for it.

#include <benchmark/benchmark.h>

#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

std::vector<MadeFighter> fullTeam() {
    const std::string effects =
        R"({"effect":{"type":1,"coefficient":1.2},"target":{"team":"ENEMY"}},)"
        R"({"effect":{"type":7,"value":500},"target":{"team":"ALLY"}},)"
        R"({"effect":{"type":22,"second":2},"target":{"team":"ENEMY","random_count":2}})";
    const std::string passive =
        R"({"effect":{"type":1,"value":30,"second":10},"trigger":{"type":1},"target":{"team":"ALLY"}})";
    const std::string ability = R"({"effect":{"type":9,"rate":0.2}})";
    std::vector<MadeFighter> team;
    for (int place = 1; place <= 8; ++place) {
        team.push_back({place, 100'000, 300, 100, 10 + place, 50,
                        R"("active_skill":)" + madeSkill(effects, 3) + R"(,"passive_skill":)" +
                            madeSkill(passive) + R"(,"ability":)" + madeSkill(ability)});
    }
    return team;
}

void hundredTicks(benchmark::State& state) {
    MadeFight made;
    made.own = fullTeam();
    made.other = fullTeam();
    const Fight start = made.start();
    Fight fight = start;
    for (auto _ : state) {
        if (fight.phase() >= FightPhase::Finish) {
            state.PauseTiming();
            fight = start;
            state.ResumeTiming();
        }
        for (int i = 0; i < 100; ++i) {
            fight.tick();
        }
    }
}
BENCHMARK(hundredTicks)->Unit(benchmark::kMillisecond);

}  // namespace
