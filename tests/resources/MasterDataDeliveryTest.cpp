/*
 * Checks how delivered master data replaces database tables and that the table directory is
 * complete. A delivery is a container with one JSON file: save stores it, then import reads it and
 * swaps the rows.
 */
#include "resources/MasterDataDelivery.h"

#include <gmock/gmock.h>

#include "db/master/MstArea.h"
#include "db/models/Rows.h"
#include "resources/MasterDataTypes.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/resources/ResourceDevice.h"

using masterdb9::MstArea;

namespace {

TEST(MasterDataDelivery, PutsWholeTablesInPlaceOfTheOldOnes) {
    const MasterDatabases masters;
    const ResourceDevice device;
    addRows<MstArea>("areaId, name", "(1, 'Bay'), (2, 'Reef')");
    // import runs only when save has succeeded, so false can come from either step.
    const auto deliver = [&](const std::string& rows) {
        return MasterDataDelivery::save("area", device.pack({{"area.json", rows}})) &&
               MasterDataDelivery::import("area");
    };
    // The first row is good but 7 is no row, so the whole delivery is refused; the next one fails
    // for not being an array. Areas 1 and 2 must both remain.
    EXPECT_FALSE(deliver(R"([{"id":3,"name":"Cape"},7])"));
    EXPECT_FALSE(deliver(R"({"id":3})"));
    EXPECT_EQ(findRows<MstArea>().count(), 2) << "a damaged one changes nothing";
    EXPECT_TRUE(deliver(R"([{"id":3,"name":"Cape"}])"));
    // Areas 1 and 2 are gone, not merged with the new row.
    EXPECT_EQ(findRows<MstArea>().all(&MstArea::areaId), std::vector<int64_t>{3});

    EXPECT_FALSE(MasterDataDelivery::save("../area", device.pack({{"area.json", "[]"}})));
    // Nothing was saved for this table.
    EXPECT_FALSE(MasterDataDelivery::import("quest"));
    MasterDataDelivery::removeAll();
    EXPECT_FALSE(MasterDataDelivery::import("area"));
}

TEST(MasterDataDelivery, KnowsEachTableOnce) {
    const MasterDatabases masters;
    std::set<std::string_view> names;
    for (const MasterDataType& type : masterDataTypes()) {
        EXPECT_TRUE(names.insert(type.name).second) << type.name;
        EXPECT_TRUE(type.getDatabase()) << type.name;
        EXPECT_EQ(type.countRows(), 0) << type.name;
    }
    // Has to change along with the number of tables in the directory.
    EXPECT_EQ(names.size(), 109u);
    EXPECT_FALSE(findMasterDataType(""));
}

}  // namespace
