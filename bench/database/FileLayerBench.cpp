// Writes and reads 100,000 rows through the encrypting file layer and through SQLite's own;
// "timesPlain" is the ratio.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "framework/archive/LussetKey.h"
#include "framework/database/EncryptingFileLayer.h"
#include "framework/database/HMDatabase.h"

namespace {

constexpr int kRows = 100'000;
const std::string kPath = std::filesystem::temp_directory_path() / "bench-layer.db";

double secondsThrough(const char* layer, benchmark::State& state) {
    std::filesystem::remove(kPath);
    const auto start = std::chrono::steady_clock::now();
    int64_t sum = 0;
    {
        hmdb::HMDatabase database(kPath, 3, layer);
        database.open();
        database.executeFormattedQuery(nullptr, "CREATE TABLE item(id INTEGER PRIMARY KEY, text)");
        database.beginTransaction();
        for (int i = 0; i < kRows; ++i) {
            database.executeFormattedQuery(nullptr, "INSERT INTO item VALUES(%d, %s)", i,
                                           "a text as long as a record of the game usually is");
        }
        database.commitTransaction();
    }
    hmdb::HMDatabase database(kPath, 0, layer);
    database.open();
    const auto reader = database.executeFormattedQueryForRead(nullptr, "SELECT id, text FROM item");
    while (reader && reader->next(nullptr)) {
        sum += reader->intValue(0) + static_cast<int64_t>(reader->textValue(1).size() > 0);
    }
    if (sum != int64_t{kRows} * (kRows - 1) / 2 + kRows) {
        state.SkipWithError("not read back");
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void writeAndRead(benchmark::State& state) {
    HK_register_vfs_hm40();
    const lussetBase::Data::LT159::LussetKey key("0123456789abcdef01234567");
    HK_register_hm40_key(&key);
    double plain = 0;
    double enciphered = 0;
    for (auto _ : state) {
        plain += secondsThrough("unix", state);
        enciphered += secondsThrough(ENCRYPTING_FILE_LAYER, state);
    }
    state.counters["timesPlain"] = enciphered / plain;
    std::filesystem::remove(kPath);
}

BENCHMARK(writeAndRead)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
