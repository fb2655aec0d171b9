// A voyage of the board game is kept before nearly every request: with a map of 200 KB that has to
// take less than 1 ms.

#include <benchmark/benchmark.h>

#include "data/boardgame/BoardRecord.h"
#include "db/user/KorvelDatabase.h"
#include "tests/kit/PlayerDatabase.h"

namespace {

void keepVoyage(benchmark::State& state) {
    PlayerDatabase player;
    player.open<korveldb::KorvelDatabase>("user");
    BoardRecord& record = BoardRecord::getInstance();
    record.play() = {.userMapGameId = 7, .map = std::string(200'000, '1')};
    for (auto _ : state) {
        record.save();
    }
    record.play() = {};
}
BENCHMARK(keepVoyage)->Unit(benchmark::kMillisecond);

}  // namespace
