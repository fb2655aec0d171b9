/*
 * Checks that the server's list of master data arrives as entries with a full address and count,
 * without the type that the phone doesn't take.
 */
#include <gtest/gtest.h>

#include "resources/MasterDataDelivery.h"
#include "tests/kit/NewPlayer.h"

namespace {

// It needs the whole phone, which other tests of resources must do without.
using MasterDataCheck = NewPlayer;

TEST_F(MasterDataCheck, TellsWhatTheServerHas) {
    server.answer("/resources/master_data_updates.json",
                  {200, R"({"master_data_uri":"http://files","master_data":[)"
                        R"({"type":"quest","count":5},{"type":"weather","count":1}]})"});
    std::vector<MasterDataDelivery::Entry> found;
    const auto request = [&found, this](const AsyncCallback& done) {
        MasterDataDelivery::check(
            agent, [&found, done](RZHttpAgent& same, ASYNC_RESULT result, const auto& entries) {
                // Copied, because the test looks at the entries after the callback has returned.
                found = entries;
                done(same, result);
            });
    };
    EXPECT_EQ(run(request), ASYNC_RESULT_SUCCESS);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].address, "http://files/quest.nty");
    EXPECT_EQ(found[0].count, 5);
}

}  // namespace
