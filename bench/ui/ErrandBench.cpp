// Opens a list of 1,000 errands: what is asked of the tables, and the rows.

#include <benchmark/benchmark.h>

#include "db/user/KorvelDatabase.h"
#include "tests/kit/ManyErrands.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SampleResources.h"

namespace {

void openErrands(benchmark::State& state) {
    const MasterDatabases master;
    PlayerDatabase player;
    player.open<korveldb::KorvelDatabase>("user");
    const SampleResources resources;
    addManyErrands(1000);
    for (auto _ : state) {
        openManyErrands();
    }
}
BENCHMARK(openErrands)->Unit(benchmark::kMillisecond);

}  // namespace
