/*
 * Checks texts against sets of character tables: each character must stand in at least one of the
 * given tables.
 */
#include <gtest/gtest.h>

#include "framework/core/m17n.h"

namespace {

using namespace lussetBase::m17n;

TEST(CharacterTablesTest, acceptsTextsWhoseCharactersAllStandInATable) {
    struct Case {
        std::string text;
        std::vector<char_table> tables;
        bool isAccepted;
    };
    // The Roman table has the yen sign but neither backslash nor tilde. Empty texts, an empty list
    // of tables and broken UTF-8 are refused. So is a user table that isn't set yet, even for "a",
    // which the Roman table holds.
    const Case cases[] = {
        {"PIRATE", {CHAR_TABLE_JIS_ROMAN}, true},
        {"a~", {CHAR_TABLE_JIS_ROMAN}, false},
        {"a\\", {CHAR_TABLE_JIS_ROMAN}, false},
        {"¥", {CHAR_TABLE_JIS_ROMAN}, true},
        {"ﾙﾌｨ", {CHAR_TABLE_JIS_KATAKANA}, true},
        {"ﾙﾌｨ", {CHAR_TABLE_JIS_ROMAN, CHAR_TABLE_JIS_LEVEL_1, CHAR_TABLE_JIS_LEVEL_2}, false},
        {"海のなか", {CHAR_TABLE_JIS_LEVEL_1}, true},
        {"海鷗鸚", {CHAR_TABLE_JIS_LEVEL_1}, false},
        {"海鸚", {CHAR_TABLE_JIS_LEVEL_1, CHAR_TABLE_JIS_LEVEL_2}, true},
        {"\\", {CHAR_TABLE_JIS_LEVEL_1}, true},
        {"😁", {CHAR_TABLE_EMOJI}, true},
        {"a😁", {CHAR_TABLE_EMOJI}, false},
        {"a\xFF", {CHAR_TABLE_JIS_ROMAN}, false},
        {"", {CHAR_TABLE_JIS_ROMAN}, false},
        {"a", {}, false},
        {"a", {CHAR_TABLE_JIS_ROMAN, CHAR_TABLE_USER}, false},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(isRangeInCharTables(one.text, one.tables), one.isAccepted) << one.text;
    }
    // Set only after the cases above, which need it unset. Now "a" comes from one table and "~"
    // from the other.
    setUserCharaDataTable({U'~'});
    EXPECT_TRUE(isRangeInCharTables("a~", {CHAR_TABLE_JIS_ROMAN, CHAR_TABLE_USER}));
}

}  // namespace
