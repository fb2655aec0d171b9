#pragma once

#include <set>
#include <string_view>
#include <vector>

// Tells whether a text is made of permitted characters only.
namespace lussetBase::m17n {

enum char_table {
    CHAR_TABLE_JIS_ROMAN = 0,
    CHAR_TABLE_JIS_KATAKANA = 1,
    CHAR_TABLE_JIS_LEVEL_1 = 2,
    CHAR_TABLE_JIS_LEVEL_2 = 3,
    CHAR_TABLE_EMOJI = 4,
    CHAR_TABLE_EMOJI_ALIAS = 5,
    CHAR_TABLE_USER = 6,
};

// The application's own table, which doesn't exist before.
void setUserCharaDataTable(std::set<char32_t> characters);

// Whether each character stands in one of the tables. False for an empty text, for one that is no
// UTF-8, and when a table doesn't exist.
bool isRangeInCharTables(std::string_view text, const std::vector<char_table>& tables);

}  // namespace lussetBase::m17n
