// Opens the chances of a gacha that gives any of 5,000 characters: the list, and its first rows.

#include <benchmark/benchmark.h>

#include "engine/Node.h"
#include "scenes/gacha/GashaRateRows.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"

namespace {

void openRates(benchmark::State& state) {
    constexpr int kCharacters = 5000;
    constexpr size_t kInView = 30;
    const MasterDatabases master;
    addSampleRows();
    const SampleResources resources;
    GashaRates rates{.title = "1", .groups = {{}}};
    for (int i = 0; i < kCharacters; ++i) {
        rates.groups[0].characters[{.stars = 6 - i % 6}].push_back(
            {.id = 1 + i % 12, .probability = "0.020%"});
    }
    for (auto _ : state) {
        std::vector<GashaRateRow> rows = GashaRateRow::createAll(rates);
        for (size_t i = 0; i < kInView; ++i) {
            benchmark::DoNotOptimize(rows[i].build());
        }
    }
}
BENCHMARK(openRates)->Unit(benchmark::kMillisecond);

}  // namespace
