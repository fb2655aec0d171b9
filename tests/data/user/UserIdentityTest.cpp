/*
 * Sends the requests for names, birthdates, profiles and web store purchases, and checks what goes
 * out and what is kept of the reply. The fixture's tests wrap a request in a lambda that takes a
 * done callback, and run gives back the result it ended with. A reply is set by path with
 * server.answer before the request is sent. What a reply brought stays in the manager until it is
 * cleared or taken, so the order of the steps within a test matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/user/UserDataManager.h"
#include "data/user/WebStorePurchaseManager.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct UserIdentityTest : NewPlayer {
    UserDataManager& manager = UserDataManager::getInstance();
    MasterDatabases master;
};

TEST_F(UserIdentityTest, changesTheNameAndKeepsItsGifts) {
    const auto rename = [this](const AsyncCallback& done) {
        manager.sendChangeNameRequest("海賊\"王\"", agent, done);
    };
    EXPECT_EQ(run(rename), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(server.takeRequests().at(0).body, R"({"nickname":"海賊\"王\""})");
    EXPECT_TRUE(manager.getChangeNameBonuses().empty());

    // The outer key is the id of the gift and the content type decides its kind: "7" with
    // gift_item_money is read as id 7 and REWARD_MONEY.
    server.answer("/users", {200, R"({"errand_bonuses":{"7":[{"errand_bonus":)"
                                  R"({"content_type":"gift_item_money","quantity":500}}]}})"});
    EXPECT_EQ(run(rename), ASYNC_RESULT_SUCCESS);
    ASSERT_EQ(manager.getChangeNameBonuses().size(), 1u);
    EXPECT_EQ(manager.getChangeNameBonuses()[0].kind, QuestResult::REWARD_MONEY);
    EXPECT_EQ(manager.getChangeNameBonuses()[0].id, 7);
    // A reply that is no JSON fails in spite of its status 200, and the gift of the request before
    // must survive it. Only the explicit clearing empties the list.
    server.answer("/users", {200, "<html>"});
    EXPECT_EQ(run(rename), ASYNC_RESULT_FAILURE);
    EXPECT_EQ(manager.getChangeNameBonuses().size(), 1u);
    manager.clearJsonRootChangeNameResponse();
    EXPECT_TRUE(manager.getChangeNameBonuses().empty());
}

TEST_F(UserIdentityTest, readsAges) {
    struct Case {
        const char* reply;
        BirthdateStatus asked;
        BirthdateStatus registered;
    };
    using enum BirthdateStatus;
    // The two requests read the same reply differently. When asked, "birthday":false means UNKNOWN
    // whatever the category says; after a registration the category 0 alone counts and gives
    // UNDER_15. A missing category means ADULT, a reply that is no JSON UNKNOWN.
    const Case cases[] = {
        {R"({"birthday":true,"age_category":2})", MINOR, MINOR},
        {R"({"birthday":true,"age_category":5})", UNDER_15, UNDER_15},
        {R"({"birthday":false,"age_category":0})", UNKNOWN, UNDER_15},
        {R"({"birthday":true})", ADULT, ADULT},
        {"<html>", UNKNOWN, UNKNOWN},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.reply);
        server.answer("/users/check_adult", {200, c.reply});
        server.answer("/users/update_birthday", {200, c.reply});
        BirthdateStatus status{-1};
        // Turns the callback with three arguments into the one that run waits for. The age is
        // stored before done is called, so it is there once the request has ended.
        const auto keep = [&status](const AsyncCallback& done) {
            return [&status, done](RZHttpAgent& same, ASYNC_RESULT result, BirthdateStatus age) {
                status = age;
                done(same, result);
            };
        };
        run([&](const AsyncCallback& done) {
            manager.sendBirthdateStatusRequest(agent, keep(done));
        });
        EXPECT_EQ(status, c.asked);
        run([&](const AsyncCallback& done) {
            manager.sendBirthdateRegistrationRequest({2000, 2, 29}, agent, keep(done));
        });
        EXPECT_EQ(status, c.registered);
    }
    EXPECT_EQ(server.takeRequests().back().body,
              R"({"birthday":{"year":2000,"month":2,"day":29}})");
}

TEST_F(UserIdentityTest, showsProfiles) {
    const auto update = [this](const AsyncCallback& done) {
        manager.updateProfile("よろしく", agent, done);
    };
    EXPECT_EQ(run(update), ASYNC_RESULT_SUCCESS);
    std::optional<UserProfileData> profile;
    // The lambda below holds this by reference, so a new value changes whom the next request asks
    // for.
    std::string who = "123456789";
    const auto ask = [&](const AsyncCallback& done) {
        manager.syncProfile(
            who, agent,
            [&profile, done](RZHttpAgent& same, ASYNC_RESULT result, const auto& found) {
                profile = found;
                done(same, result);
            });
    };
    EXPECT_EQ(run(ask), ASYNC_RESULT_SUCCESS);
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->profile, "よろしく");
    EXPECT_EQ(profile->level, 20);
    who = "a b";
    // The id is escaped in the path, a blank as %20. The failed request also has to hand over an
    // empty profile, which replaces the one found before.
    server.answer("/user_infos/a%20b/profile", {200, "<html>"});
    EXPECT_EQ(run(ask), ASYNC_RESULT_FAILURE);
    EXPECT_FALSE(profile);
}

TEST_F(UserIdentityTest, asksForPurchasesInTheWebStore) {
    auto& store = WebStorePurchaseManager::getInstance();
    const auto check = [&](const AsyncCallback& done) {
        store.checkWebStorePurchaseUnconfirmed(agent, done);
    };
    server.answer("/web_store/purchases/unconfirmed",
                  {200, R"({"unconfirmed_exists":true,"current_user":null})"});
    EXPECT_EQ(run(check), ASYNC_RESULT_SUCCESS);
    // Taking the finding also resets it, so the player is told once for each check.
    EXPECT_TRUE(store.takeUnconfirmed());
    EXPECT_FALSE(store.takeUnconfirmed());
    EXPECT_EQ(run(check), ASYNC_RESULT_SUCCESS);
    server.answer("/web_store/purchases/unconfirmed", {450, "{}"});
    EXPECT_EQ(runToEnd(check), ASYNC_RESULT_IMPORTANT_NEWS);
    Login::logout();
    EXPECT_FALSE(store.takeUnconfirmed());
}

TEST(BirthdateTest, knowsWhichDaysThereMayBe) {
    struct Case {
        const char* text;
        bool isValid;
    };
    // The 29th of February passes in any year, even in 1900, which had none. Month 13, the 31st of
    // April and the year 1849 fail, and so does a text that has not exactly eight digits.
    const Case cases[] = {
        {"20000229", true},  {"19000229", true}, {"20001301", false},  {"18491231", false},
        {"20000431", false}, {"2000022", false}, {"200002290", false}, {"abcdefgh", false},
    };
    for (const Case& c : cases) {
        Birthdate date;
        date.setWithString(c.text);
        EXPECT_EQ(date.isValid(), c.isValid) << c.text;
    }
}

}  // namespace
