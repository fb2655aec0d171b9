#include "framework/json/MemberTexts.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

TEST(MemberTextsTest, StandAsTheyAreWritten) {
    EXPECT_THAT(memberTexts(" { \"a\" : {\"x\":[1,\"}\\\"]\"]} , \"b\\\\\":\"\\\\\",\"c\":-1.5 }"),
                ElementsAre(Pair("a", "{\"x\":[1,\"}\\\"]\"]}"), Pair("b\\\\", "\"\\\\\""),
                            Pair("c", "-1.5 ")));
}

TEST(MemberTextsTest, AreNoneOfAnythingElse) {
    for (const char* text :
         {"", "null", "[1]", "{}", "{", "{\"a\"", "{\"a\":", "{\"a\":1", "{\"a\":1,", "{\"a\":1,}",
          "{\"a\":{\"b\":1}", "{\"a\":\"\\\"}", "{a:1}"}) {
        EXPECT_THAT(memberTexts(text), IsEmpty()) << text;
    }
}

}  // namespace
