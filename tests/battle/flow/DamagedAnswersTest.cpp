/*
 * Damages a sound battle answer in one place at a time and plays a battle with each result,
 * expecting no fault. The first test changes single numbers and flags, the second whole lists and
 * objects. Both find the place by a regular expression, work on a fresh copy of the answer and
 * name the change in the trace.
 */
#include <gtest/gtest.h>

#include <regex>

#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"

namespace {

// The patterns below expect a value right behind the colon, so this text must stay without spaces
// there.
const std::string kAnswer =
    R"({"user_quest_id":1,"turn_limit":9,"continue_limit":3,"background":{"file_list":["a"]},)"
    R"("allies":[{"column":1,"row":1,"x":90,"y":270,"scale":1,"unique_id":1,"character_id":1,)"
    R"("level":1,"health":1000,"attack_damage":500,"restoration":10,"attribute":1,"unit_size":1,)"
    R"("character_type":1,"movement_speed":20,"combo":1,"attack_destination":1}],)"
    R"("enemies":[{"wave":1,"is_boss":true,"characters":[{"column":1,"row":1,"x":230,"y":290,)"
    R"("unique_id":2,"character_id":2,"health":900,"attack_damage":30,"defense":5,)"
    R"("ai":{"attack_interval":2,"start_at":1}}]}]})";

// The fixture is built anew for each test, so the database outlives all battles of that test.
struct DamagedAnswers : testing::Test {
    const PlayerDatabase player;
};

// Whatever a server makes of one of its fields, the battle comes to an end with sound numbers.
TEST_F(DamagedAnswers, GiveBattlesThatEnd) {
    const std::regex field("\"(\\w+)\":([0-9]+|true),?");
    for (std::sregex_iterator found(kAnswer.begin(), kAnswer.end(), field), end; found != end;
         ++found) {
        const std::string name = "\"" + found->str(1) + "\":";
        // The empty text drops the field and the next one gives it twice, as in
        // "level":1,"level":7. The comma belongs to the match, so the other replacements bring
        // their own.
        for (const std::string& changed :
             {std::string(), name + found->str(2) + "," + name + "7,", name + "-1,", name + "0,",
              name + "2000000000,", name + "99999999999999999999999,", name + "null,",
              name + "\"x\",", name + "[{}],"}) {
            std::string answer = kAnswer;
            answer.replace(static_cast<size_t>(found->position()),
                           static_cast<size_t>(found->length()), changed);
            // The last field of an object has no comma.
            answer = std::regex_replace(answer, std::regex(",\\}"), "}");
            // Puts a comma between a finished value and a field name right behind it; "e" and "l"
            // end true and null. Text that has its commas stays as it is.
            answer =
                std::regex_replace(answer, std::regex("([0-9\"\\]el])(\"[a-z_]+\":)"), "$1,$2");
            SCOPED_TRACE(found->str(1) + " becomes " + changed);
            EXPECT_EQ(RandomBattle(1, answer).fault, "");
        }
    }
}

// The same of its lists and objects; an enemy may be missing, a wave may be empty.
TEST_F(DamagedAnswers, MayLackWholeParts) {
    for (const std::string name : {"background", "file_list", "characters", "ai"}) {
        // The value may not hold brackets of its own kind, so the match ends at the right one.
        // Only group 1, the value, is replaced and the name stays.
        const std::regex part("\"" + name + R"re(":(\{[^{}]*\}|\[[^\[\]]*\]))re");
        std::smatch found;
        ASSERT_TRUE(std::regex_search(kAnswer, found, part)) << name;
        for (const char* const changed : {"null", "7", "\"x\"", "[]", "{}", "[[]]", "[null,{}]"}) {
            std::string answer = kAnswer;
            answer.replace(static_cast<size_t>(found.position(1)),
                           static_cast<size_t>(found.length(1)), changed);
            SCOPED_TRACE(name + " becomes " + changed);
            EXPECT_EQ(RandomBattle(1, answer).fault, "");
        }
    }
}

}  // namespace
