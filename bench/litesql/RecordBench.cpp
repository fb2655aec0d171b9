// Writes and reads 10,000 characters by records and by bare statements; "timesBare" is the ratio.

#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <algorithm>
#include <filesystem>

#include "bench/Seconds.h"
#include "db/user/KorvelDatabase.h"
#include "db/user/UserCharacter.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

namespace {

using korveldb::UserCharacter;

constexpr int kRows = 10'000;
const std::string kPath = std::filesystem::temp_directory_path() / "bench-litesql.db";

// Holds two connections to one file, so that records and bare statements work on the same table.
// SQLite allows one writer at a time, so each method ends its transaction before another one
// writes.
class Table {
public:
    Table() {
        std::filesystem::remove(kPath);
        records.emplace("sqlite3", "database=" + kPath);
        records->create();
        // Comes after create(), since without SQLITE_OPEN_CREATE the file must already exist.
        // NOMUTEX leaves out the connection's lock, so it may be used by one thread at a time
        // only.
        sqlite3_open_v2(kPath.c_str(), &bare, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    }
    ~Table() {
        sqlite3_close(bare);
        records.reset();
        std::filesystem::remove(kPath);
    }

    void insertRecords() {
        // One transaction for all rows, like BEGIN and COMMIT in insertBare(), so that both sides
        // pay for a single commit.
        litesql::Transaction transaction(&*records);
        for (int i = 1; i <= kRows; ++i) {
            UserCharacter character(&*records);
            character.serverId = i;
            character.teamSkills = "[1,2,3]";
            character.update();
        }
        transaction.commit();
    }

    void insertBare() {
        const std::string columns = UserCharacter::table__.columnNames;
        // One more than the commas between the names. Three columns would give "VALUES (?,?,?)".
        const auto count = std::ranges::count(columns, ',') + 1;
        std::string sql = "INSERT INTO UserCharacter_ (" + columns + ") VALUES (?";
        for (int i = 1; i < count; ++i) {
            sql += ",?";
        }
        sqlite3_stmt* statement;
        sqlite3_exec(bare, "BEGIN", nullptr, nullptr, nullptr);
        sqlite3_prepare_v2(bare, (sql + ")").c_str(), -1, &statement, nullptr);
        for (int i = 1; i <= kRows; ++i) {
            // Parameters count from 1, but isText() counts from 0. The first one stays unbound and
            // so NULL, by which SQLite numbers an INTEGER PRIMARY KEY itself. Column 3 takes the
            // running number.
            for (int column = 2; column <= count; ++column) {
                if (isText(column - 1)) {
                    // The 7 is the length in bytes. SQLITE_STATIC spares a copy, as the literal
                    // outlives the statement.
                    sqlite3_bind_text(statement, column, "[1,2,3]", 7, SQLITE_STATIC);
                } else {
                    sqlite3_bind_int64(statement, column, column == 3 ? i : 0);
                }
            }
            sqlite3_step(statement);
            // Needed before values can be bound again; it keeps the bindings, so the first
            // parameter remains NULL.
            sqlite3_reset(statement);
        }
        sqlite3_finalize(statement);
        sqlite3_exec(bare, "COMMIT", nullptr, nullptr, nullptr);
    }

    // Fetches every value of every row by its kind, so that the comparison includes reading the
    // columns and not just stepping through the rows.
    void readBare() {
        const std::string sql = std::string("SELECT ") + UserCharacter::table__.columnNames +
                                " FROM UserCharacter_ ORDER BY id_";
        sqlite3_stmt* statement;
        sqlite3_prepare_v2(bare, sql.c_str(), -1, &statement, nullptr);
        while (sqlite3_step(statement) == SQLITE_ROW) {
            for (int column = 0; column < sqlite3_data_count(statement); ++column) {
                if (isText(column)) {
                    benchmark::DoNotOptimize(sqlite3_column_text(statement, column));
                } else {
                    benchmark::DoNotOptimize(sqlite3_column_int64(statement, column));
                }
            }
        }
        sqlite3_finalize(statement);
    }

    void clear() { records->delete_(UserCharacter::table__); }

    // Optional, so that the destructor can close it before the file is removed.
    std::optional<korveldb::KorvelDatabase> records;
    sqlite3* bare = nullptr;

private:
    // Positions in columnNames, counted from 0. They are fixed numbers, so they have to follow
    // when columns are added or moved.
    static bool isText(int column) {
        return column == 1 || column == 22 || column == 34 || column == 58 || column == 59;
    }
};

void insertCharacters(benchmark::State& state) {
    Table table;
    double records = 0;
    double bare = 0;
    for (auto _ : state) {
        // Both ways start with an empty table, and the clearing stays outside the measured time.
        table.clear();
        records += seconds([&] { table.insertRecords(); });
        table.clear();
        bare += seconds([&] { table.insertBare(); });
    }
    state.counters["timesBare"] = records / bare;
}
BENCHMARK(insertCharacters)->Unit(benchmark::kMillisecond)->MinTime(3);

void readCharacters(benchmark::State& state) {
    Table table;
    // Written once, as reading leaves the rows in place for all passes.
    table.insertRecords();
    double records = 0;
    double bare = 0;
    for (auto _ : state) {
        records += seconds([&] {
            benchmark::DoNotOptimize(litesql::select<UserCharacter>(&*table.records).all());
        });
        bare += seconds([&] { table.readBare(); });
    }
    state.counters["timesBare"] = records / bare;
}
BENCHMARK(readCharacters)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
