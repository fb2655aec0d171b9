/*
 * Checks when the player is asked to sign again and whose word decides his choices. Signing is
 * judged by times alone, while choices go to the server first and are kept only once it has
 * accepted them. A later sync replaces them with the server's own.
 */
#include "net/session/Consent.h"

#include "framework/core/Clock.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct ConsentTest : NewPlayer {
    Consent& consent = Consent::instance();
};

TEST_F(ConsentTest, asksAgainWhenTheTextHasChanged) {
    const int64_t now = Clock::wallSeconds();
    consent.setUpdateGDPRTime(now - 10);
    EXPECT_TRUE(consent.isUpdateGDPRSignTime());
    consent.saveGDPRSignTime();
    EXPECT_FALSE(consent.isUpdateGDPRSignTime());
    // One second newer than the signed text, yet older than the moment of signing, so a signature
    // counts for the text's time and not for the clock's.
    consent.setUpdateGDPRTime(now - 9);
    EXPECT_TRUE(consent.isUpdateGDPRSignTime());
    consent.setUpdateGDPRTime(now + 10);
    EXPECT_FALSE(consent.isUpdateGDPRSignTime());
}

TEST_F(ConsentTest, keepsWhatTheServerAccepted) {
    const auto post = [this](const ConsentChoices& choices) {
        return run([&](const AsyncCallback& done) {
            consent.postConsentModuleInfos(agent, choices, done);
        });
    };
    EXPECT_EQ(post({.analytics = true, .targeting = false}), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(server.takeRequests().at(0).body,
              R"({"consent_infos":[{"consent_type":1,"consent_flg":1},)"
              R"({"consent_type":2,"consent_flg":0}]})");
    EXPECT_TRUE(consent.getGDPRSignSetting().analytics);
    EXPECT_FALSE(consent.getGDPRSignSetting().targeting);

    server.answer("/consent", {200, R"({"status":"ng"})"});
    EXPECT_EQ(post({.analytics = false, .targeting = true}), ASYNC_RESULT_FAILURE);
    EXPECT_TRUE(consent.getGDPRSignSetting().analytics);

    // Analytics was on and isn't in this list, so a type that the server leaves out ends up as
    // refused.
    server.answer("/consent", {200, R"({"consent_infos":{"details":[{"consent_type":2,)"
                                    R"("consent_flg":1}]}})"});
    EXPECT_EQ(
        run([this](const AsyncCallback& done) { consent.syncConsentModuleInfos(agent, done); }),
        ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(consent.getGDPRSignSetting().analytics);
    EXPECT_TRUE(consent.getGDPRSignSetting().targeting);
}

}  // namespace
