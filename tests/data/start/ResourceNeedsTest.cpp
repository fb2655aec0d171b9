#include "data/start/ResourceNeeds.h"

#include "tests/data/deck/CrewOwner.h"

namespace {

using masterdb::MstCharacter;

struct ResourceNeedsTest : CrewOwner {};

// Characters 13 and 11 are in a crew, 13 with two forms; 40 is a material, 41 one that is off.
TEST_F(ResourceNeedsTest, tellsWhatAPlayerKeepsWhoSavesSpace) {
    addRows<MstCharacter>("serverId, characterType, skillEffectId, enable",
                          "(40, 900, 0, 1), (41, 910, 0, 0), (42, 1, 0, 1)");
    MstCharacter::Database::current->execute(
        "UPDATE MstCharacter_ SET skillEffectId_ = 77 WHERE serverId_ = 11");
    openEightCrews({{3, 0, 0}, {1}});
    const auto needed = findNeededResources().characterIds;
    for (const int64_t id : {11, 13, 21, 22, 40, 77}) {
        EXPECT_TRUE(std::ranges::binary_search(needed, id)) << id;
    }
    for (const int64_t id : {12, 41, 42}) {
        EXPECT_FALSE(std::ranges::binary_search(needed, id)) << id;
    }
}

}  // namespace
