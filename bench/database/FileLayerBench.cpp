// Writes and reads 100,000 rows through the encrypting file layer and through SQLite's own;
// "timesPlain" is the ratio.

#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <filesystem>

#include "framework/archive/LussetKey.h"
#include "framework/database/EncryptingFileLayer.h"

namespace {

// The same work runs twice in each round, once through SQLite's plain file layer and once through
// the encrypting one, and the summed times are divided. A pass creates the database, fills it in
// one transaction, closes it, opens it again and reads all back. The encrypting layer has to be
// registered and given its key before a database is opened by its name.
constexpr int kRows = 100'000;
const std::string kPath = std::filesystem::temp_directory_path() / "bench-layer.db";

double secondsThrough(const char* layer, benchmark::State& state) {
    std::filesystem::remove(kPath);
    const auto start = std::chrono::steady_clock::now();
    sqlite3* database = nullptr;
    sqlite3_stmt* statement = nullptr;
    // BEGIN puts all statements up to close() into one transaction; without it SQLite would commit
    // each inserted row by itself, and that would drown the cost of the layer.
    auto open = [&](const char* sql) {
        sqlite3_open_v2(kPath.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE,
                        layer);
        sqlite3_exec(database,
                     "CREATE TABLE IF NOT EXISTS item(id INTEGER PRIMARY KEY, text); BEGIN",
                     nullptr, nullptr, nullptr);
        sqlite3_prepare_v2(database, sql, -1, &statement, nullptr);
    };
    auto close = [&] {
        // The statement goes first, since sqlite3_close refuses a connection that still has one.
        sqlite3_finalize(statement);
        sqlite3_exec(database, "COMMIT", nullptr, nullptr, nullptr);
        sqlite3_close(database);
    };

    open("INSERT INTO item VALUES(?, 'a text as long as a record of the game usually is')");
    for (int i = 0; i < kRows; ++i) {
        sqlite3_bind_int(statement, 1, i);
        sqlite3_step(statement);
        sqlite3_reset(statement);
    }
    close();

    // A new connection, so the pages come through the layer again and not from the cache of the
    // one that wrote them.
    open("SELECT id, text FROM item");
    int64_t sum = 0;
    while (sqlite3_step(statement) == SQLITE_ROW) {
        sum += sqlite3_column_int(statement, 0) + (sqlite3_column_text(statement, 1) != nullptr);
    }
    close();
    // The ids 0 to 99,999 add up to 4,999,950,000, and each row with a text adds one:
    // 5,000,050,000, too much for 32 bits.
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
    // 0.3 s against 0.2 s in all would give 1.5.
    state.counters["timesPlain"] = enciphered / plain;
    std::filesystem::remove(kPath);
}

BENCHMARK(writeAndRead)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
