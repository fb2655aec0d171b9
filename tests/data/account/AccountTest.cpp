/*
 * Checks the account rules that need no server: which sign-in results are accepted, what a status
 * says about a move, and how a title is laid out. A SignIn has to go through begin, openAddress
 * and take, in that order.
 */
#include <gmock/gmock.h>

#include "data/account/AccountRequests.h"
#include "data/account/PlayerTitle.h"
#include "data/account/SignIn.h"

namespace {

constexpr int kX = 1;
constexpr int kGoogle = 4;

// Any page can open the address by which the browser returns.
TEST(SignIn, TakesOneResultOfWhatWasBegun) {
    // A refused result leaves the sign-in open, so the right one can still come after all the
    // wrong ones. A result that was taken closes it.
    SignIn sign;
    EXPECT_FALSE(sign.take("200", 1, "t", ""));
    sign.begin(kGoogle, SignIn::Purpose::Link);
    EXPECT_FALSE(sign.take("200", 1, "t", "")) << "before the browser has opened";
    EXPECT_THAT(sign.openAddress("T"), testing::EndsWith("?provider=google_oauth2&token=T"));
    // Linking expects operation 1. The code must be a short number, and the token must not be
    // empty, hold signs such as & or a space, or have 1025 letters.
    const struct {
        const char* code;
        int operation;
        std::string token;
    } refused[] = {{"200", 2, "t"},   {"200", 1, "a&b=c"},
                   {"200", 1, ""},    {"", 1, "t"},
                   {"2x", 1, "t"},    {"1234567890", 1, "t"},
                   {"200", 1, "a b"}, {"200", 1, std::string(1025, 'a')}};
    for (const auto& result : refused) {
        EXPECT_FALSE(sign.take(result.code, result.operation, result.token, "")) << result.token;
    }
    const auto taken = sign.take("200", 1, "t", "船長");
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->token, "t");
    EXPECT_EQ(taken->account, "船長");
    EXPECT_EQ(taken->service, kGoogle);
    EXPECT_FALSE(sign.take("200", 1, "u", ""));
}

TEST(SignIn, BelongsToTheServiceThatWasBegunLast) {
    SignIn sign;
    sign.begin(kX, SignIn::Purpose::Move);
    EXPECT_THAT(sign.openAddress(""), testing::EndsWith("/start_migrate?provider=twitter"));
    sign.begin(kGoogle, SignIn::Purpose::Move);
    EXPECT_FALSE(sign.take("200", 2, "t", ""));
    sign.openAddress("");
    // Moving expects operation 2. A code other than 200 may come without a token.
    const auto taken = sign.take("1008", 2, "", "");
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->service, kGoogle);
    EXPECT_EQ(taken->code, 1008);
}

// Just 400 and 403 are a No. Unknown covers the rest, even a 200 that can't be read, since the
// move may have happened.
TEST(MoveAnswer, IsOnlyANoWhereTheServerHasRefused) {
    const struct {
        int status;
        bool isReadable;
        MoveAnswer answer;
    } cases[] = {{200, true, MoveAnswer::Yes},     {200, false, MoveAnswer::Unknown},
                 {400, true, MoveAnswer::No},      {403, false, MoveAnswer::No},
                 {401, true, MoveAnswer::Unknown}, {408, true, MoveAnswer::Unknown},
                 {500, true, MoveAnswer::Unknown}, {503, true, MoveAnswer::Unknown},
                 {-1, false, MoveAnswer::Unknown}};
    for (const auto& row : cases) {
        EXPECT_EQ(judgeMove(row.status, row.isReadable), row.answer) << row.status;
    }
}

// 15 letters stay on one line; with 16 the last part goes to a second one. Without a last part
// even 60 letters aren't broken.
TEST(PlayerTitle, BreaksOnlyWhereItIsLong) {
    using testing::ElementsAre;
    EXPECT_THAT(composeTitle("あいうえお", "かき", "あいうえおかきく"),
                ElementsAre("\"あいうえおかきあいうえおかきく\""));
    EXPECT_THAT(composeTitle("あいうえお", "かき", "あいうえおかきくけ"),
                ElementsAre("\"あいうえおかき", "あいうえおかきくけ\""));
    EXPECT_THAT(composeTitle(std::string(60, 'a'), "", ""),
                ElementsAre("\"" + std::string(60, 'a') + "\""));
    EXPECT_THAT(composeTitle("", "", ""), ElementsAre("\"\""));
}

}  // namespace
