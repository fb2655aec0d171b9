// Imports 10,000 characters from pages of JSON; "timesParts" compares that with parsing the pages
// and inserting finished records.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/Seconds.h"
#include "db/models/PageImport.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonTree.h"

namespace {

using korveldb::KorvelDatabase;

// Pages times characters per page gives the 10,000 rows; importCharacters() counts on that product
// when it indexes its records.
constexpr int kPages = 100;
constexpr int kPerPage = 100;

// Builds the text of all pages up front, outside the timed parts. The characters differ only in
// their id, so the other members are put together once and appended to each.
std::vector<std::string> makePages() {
    // A character as the server sends it, with its members in an order of their own.
    std::string members;
    for (const char* name : {"character_id",
                             "level",
                             "exp",
                             "min_exp",
                             "max_exp",
                             "stamina",
                             "attack",
                             "healing",
                             "plus_stamina",
                             "plus_attack",
                             "plus_healing",
                             "limit_break_plus_stamina",
                             "limit_break_plus_attack",
                             "limit_break_healing",
                             "price",
                             "skill_level",
                             "composition_count",
                             "quantity",
                             "necessary_money_for_composition",
                             "available_exp_for_composition",
                             "option_skill_1_id",
                             "option_skill_1_plus",
                             "option_skill_2_id",
                             "option_skill_2_plus",
                             "option_skill_3_id",
                             "option_skill_3_plus",
                             "option_skill_4_id",
                             "option_skill_4_plus",
                             "option_skill_5_id",
                             "option_skill_5_plus",
                             "proficiency",
                             "limit_break_sequence",
                             "limit_break_plus_skill_interval",
                             "limit_break_plus_option_skill",
                             "limit_break_update_leader_skill_id",
                             "limit_break_update_member_skill_1_id",
                             "limit_break_update_member_skill_2_id",
                             "potential_skill_1_level",
                             "potential_skill_2_level",
                             "potential_skill_3_level",
                             "support_skill_level",
                             "zurovez_eraro_point_for_active_skill",
                             "zurovez_eraro_point_for_passive_skill",
                             "zurovez_eraro_point_for_gp_ability",
                             "pirates_active_skill_level",
                             "pirates_passive_skill_level",
                             "pirates_gp_ability_level",
                             "pirates_limit_break_status",
                             "dividable_zurovez_eraro_point",
                             "effect_pencil_step",
                             "unlocked_option_skill_count",
                             "level_limit_break_composition_count",
                             "coop_leader_skill_level",
                             "coop_skill_level",
                             "luck_drop_count",
                             "coop_plus_stamina",
                             "coop_plus_attack",
                             "coop_plus_healing",
                             "coop_support_material_count",
                             "coop_skill_book_count"}) {
        // Each member brings its own leading comma, so that the string can directly follow the id.
        members += std::string(",\"") + name + "\":1234";
    }
    for (const char* name : {"created_at", "updated_at", "last_got_at"}) {
        members += std::string(",\"") + name + "\":\"2024/01/31 12:00:00\"";
    }
    std::vector<std::string> pages;
    for (int page = 0; page < kPages; ++page) {
        std::string json;
        for (int i = 0; i < kPerPage; ++i) {
            // The first character of a page opens the array and the later ones add a comma. Ids
            // run on over the pages and start at 1: page 2, i = 5 gives 2 * 100 + 5 + 1 = 206.
            json += (i ? ",{\"id\":" : "[{\"id\":") + std::to_string(page * kPerPage + i + 1) +
                    members + "}";
        }
        pages.push_back(json + "]");
    }
    return pages;
}

// Adds up two times over all passes: "whole" for the import, "parts" for parsing alone plus
// writing records that are already filled. The time that the benchmark itself reports covers the
// full loop body, with the untimed deleting and selecting too, so the counter is the figure to
// compare.
void importCharacters(benchmark::State& state) {
    const std::string path = std::filesystem::temp_directory_path() / "bench-db.db";
    // The function can be run several times while the number of iterations is being found, and a
    // run that was broken off may have left its file, so each run starts without one.
    std::filesystem::remove(path);
    KorvelDatabase::current = std::make_unique<KorvelDatabase>("sqlite3", "database=" + path);
    KorvelDatabase::current->create();
    const std::vector<std::string> pages = makePages();
    double whole = 0;
    double parts = 0;
    for (auto _ : state) {
        // The pass before ended by writing all rows again, so they have to go before the next
        // import.
        litesql::deleteFrom<UserCharacterModel>();
        whole += seconds([&] {
            for (const std::string& page : pages) {
                const JsonTree tree(page);
                // The flag is true for the first page only. It compares addresses, which works
                // because the loop takes each page by reference; a copy would never be equal to
                // the front element.
                importPage<UserCharacterModel>(tree, &page == &pages.front());
            }
        });

        parts += seconds([&] {
            for (const std::string& page : pages) {
                const JsonTree tree(page);
            }
        });
        // Reads back what was just imported, to have finished records without timing how they are
        // filled. The indexing below needs all 10,000 of them.
        auto records = litesql::select<UserCharacterModel>().all();
        {
            // Deletes the rows but keeps the objects, so that update() below has to write each one
            // anew. The block ends this transaction before the next one is opened.
            litesql::Transaction transaction(KorvelDatabase::current.get());
            for (auto& record : records) {
                record.del();
            }
            transaction.commit();
        }
        parts += seconds([&] {
            // One transaction for each page, so a pass has 100 commits of 100 rows; fewer or more
            // commits would shift the ratio.
            for (int page = 0; page < kPages; ++page) {
                litesql::Transaction transaction(KorvelDatabase::current.get());
                for (int i = 0; i < kPerPage; ++i) {
                    records[page * kPerPage + i].update();
                }
                transaction.commit();
            }
        });
    }
    // At 1 the import costs no more than its parts; 300 ms against 200 ms would give 1.5.
    state.counters["timesParts"] = whole / parts;
    // The database is closed before its file is removed. The records of each pass are gone by
    // then, as they live inside the loop.
    KorvelDatabase::current.reset();
    std::filesystem::remove(path);
}
BENCHMARK(importCharacters)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
