/*
 * Copies the master databases, writes the dates of one day into them and packs them into a
 * container beside a resource list. The first call of datedResources() sets this off. make()
 * builds in a work folder of its own process and renames it at the end, so that a folder under the
 * final name is a complete one. setDates() goes through the rows of the text files and learns from
 * readColumns() which database holds a column.
 */
#include "sample/server/DatedResources.h"

#include <unistd.h>

#include <map>
#include <memory>
#include <set>

#include "framework/core/TextFormat.h"
#include "litesql/Database.h"
#include "net/stores/LocalDatabases.h"
#include "sample/resources/Containers.h"
#include "sample/resources/PlayDay.h"
#include "sample/resources/TableFile.h"

namespace fs = std::filesystem;

namespace sample {

namespace {

const fs::path kResources = KORVEL_RESOURCES "/server";
const fs::path kDatabases = KORVEL_RESOURCES "/master";

// In which file a column is, by its table and name.
std::map<std::pair<std::string, std::string>, std::string> readColumns() {
    std::map<std::pair<std::string, std::string>, std::string> columns;
    for (const TableFile::Row& row : TableFile::read("src/db/schema/schema.tsv")) {
        // What follows "masterdb" is the number of the file: "masterdb2" gives
        // "korvel_master_db_02.db", and a bare "masterdb" gives 01.
        const std::string number = row.text("namespace").substr(std::string("masterdb").size());
        columns[{row.text("table"), row.text("column")}] =
            formatText("korvel_master_db_%02d.db", number.empty() ? 1 : std::atoi(number.c_str()));
    }
    return columns;
}

void setDates(const fs::path& folder) {
    const auto columns = readColumns();
    std::map<std::string, std::unique_ptr<litesql::Database>> databases;
    // As they were filled.
    std::map<std::string, int> lastIds;
    // The set puts the paths in order, which a directory iterator does not promise. The counted
    // ids depend on it when several files fill one table.
    const std::set<fs::path> files(fs::directory_iterator("sample/resources/rows"), {});
    for (const fs::path& file : files) {
        const std::string whole = file.filename();
        const std::string table = whole.substr(0, whole.find('.'));
        for (const TableFile::Row& row : TableFile::read(file)) {
            // Counts rows without relative dates too, and those with an id of their own, so that
            // the count stays the row's place in its table.
            const int id = ++lastIds[table];
            for (const auto& [name, cell] : row.cells()) {
                const auto column = columns.find({table, name});
                if (!PlayDay::isRelative(cell) || column == columns.end()) {
                    continue;
                }
                auto& database = databases[column->second];
                if (!database) {
                    database = std::make_unique<litesql::Database>(
                        "sqlite3", LocalDatabases::createDBParam(folder / column->second));
                }
                database->execute(formatText("UPDATE %s_ SET %s_ = %d WHERE id_ = %d", table, name,
                                             PlayDay::valueOf(cell, name),
                                             row.number("id") ? row.number("id") : id));
            }
        }
    }
}

fs::path make() {
    const fs::path folder = KORVEL_RESOURCES "/days/" + std::to_string(PlayDay::start());
    if (fs::exists(folder)) {
        return folder;
    }
    // Several programs may begin at once.
    const fs::path work = folder.string() + "-" + std::to_string(::getpid());
    const fs::path databases = work / "master";
    fs::create_directories(work);
    fs::copy(kDatabases, databases);
    setDates(databases);
    ResourceList list(work);
    list.add("sqlite_database", DATED_MASTER_DATA, [&](Container& container) {
        for (const auto& file : fs::directory_iterator(databases)) {
            if (file.path().extension() == ".db") {
                container.add(file.path().filename(), readWhole(file.path()));
            }
        }
    });
    list.addOthersOf(kResources);
    list.commit();
    // Not before the commit, as the container is filled from here.
    fs::remove_all(databases);
    // The renaming fails if another program has put its filled folder there first. Then that one
    // serves and this work is dropped.
    std::error_code taken;
    fs::rename(work, folder, taken);
    if (taken) {
        fs::remove_all(work);
    }
    return folder;
}

}  // namespace

const fs::path& datedResources() {
    // Made once, even if several threads ask together. It stays the folder of that day for as long
    // as the process runs.
    static const fs::path folder = make();
    return folder;
}

}  // namespace sample
