/*
 * Pins the exact text forms of ids, Base64 and URL encoding, so that a change to one of them
 * shows.
 */
#include <gtest/gtest.h>

#include "framework/core/Base64.h"
#include "framework/core/LT_UUID.h"
#include "framework/core/UrlEncode.h"

using lussetBase::Data::LT_UUID;

namespace {

TEST(UuidTest, printsItsDigitsInGroups) {
    const LT_UUID uuid{1, 2};
    EXPECT_EQ(uuid.toGuidString(), "00000000-0000-0001-0000-000000000002");
    EXPECT_EQ(uuid.toString(), "00000000000000010000000000000002");
    EXPECT_NE(LT_UUID::create().toString(), LT_UUID::create().toString());
}

TEST(Base64Test, usesItsOwnThreeCharacters) {
    // The bytes FB EF FF split into the six-bit values 62, 62, 63, 63, which shows "." and "," in
    // the last two places of the alphabet; "_" is the padding.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {std::string(1, '\0'), "AA__"}, {"\xFB\xEF\xFF", "..,,"}, {"ab", "YWI_"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(LT_rb64_encode(bytes), text);
        EXPECT_EQ(LT_rb64_decode(text), bytes);
    }
    std::string all;
    for (int i = 0; i < 1000; ++i) {
        all += static_cast<char>(i * 7);
        ASSERT_EQ(LT_rb64_decode(LT_rb64_encode(all)), all);
    }
    EXPECT_EQ(LT_rb64_decode("YW\nI_\r\n"), "ab");
    // A wrong length, foreign characters or padding in front give an empty text, not a partial
    // one.
    for (const char* broken : {"YWI", "Y", "%%%%", "_AAA"}) {
        EXPECT_EQ(LT_rb64_decode(broken), "") << broken;
    }
}

TEST(UrlEncodeTest, keepsFewCharacters) {
    EXPECT_EQ(urlEncode("a-b c~!*()'.海"), "a%2db%20c~!*()'%2e%e6%b5%b7");
}

}  // namespace
