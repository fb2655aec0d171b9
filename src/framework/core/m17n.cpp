/*
 * Checks whether a text is written only with characters from chosen tables. The fixed tables are
 * sorted ranges, and the user's is a set that setUserCharaDataTable() replaces as a whole.
 * isRangeInCharTables() first makes sure that every table exists, then looks up each character.
 */
#include "framework/core/m17n.h"

#include <algorithm>
#include <optional>

#include "framework/core/CharacterRange.h"
#include "framework/core/Utf8.h"

namespace lussetBase::m17n {

namespace {

// Empty until a table is set; a table that is set but holds no characters still exists.
std::optional<std::set<char32_t>> g_userTable;

std::span<const CharacterRange> rangesOf(char_table table) {
    switch (table) {
    case CHAR_TABLE_JIS_ROMAN: return kJisRoman;
    case CHAR_TABLE_JIS_KATAKANA: return kJisKatakana;
    case CHAR_TABLE_JIS_LEVEL_1: return kJisLevel1;
    case CHAR_TABLE_JIS_LEVEL_2: return kJisLevel2;
    case CHAR_TABLE_EMOJI:
    case CHAR_TABLE_EMOJI_ALIAS: return kEmoji;
    default: return {};
    }
}

bool exists(char_table table) {
    return table == CHAR_TABLE_USER ? g_userTable.has_value() : !rangesOf(table).empty();
}

bool contains(char_table table, char32_t character) {
    if (table == CHAR_TABLE_USER) {
        // Needs the table to be set, which exists() has confirmed before.
        return g_userTable->contains(character);
    }
    const auto ranges = rangesOf(table);
    // Finds the first range that begins after the character, so only the one before it can hold
    // the character. This needs ranges in ascending order that do not overlap.
    const auto next = std::ranges::upper_bound(ranges, character, {}, &CharacterRange::first);
    return next != ranges.begin() && character <= std::prev(next)->last;
}

}  // namespace

void setUserCharaDataTable(std::set<char32_t> characters) {
    g_userTable = std::move(characters);
}

bool isRangeInCharTables(std::string_view text, const std::vector<char_table>& tables) {
    // The stepper would silently skip malformed bytes, so a text that cleaning changes is refused
    // first.
    if (text.empty() || tables.empty() || !std::ranges::all_of(tables, exists) ||
        utf8Clean(text) != text) {
        return false;
    }
    for (Utf8Stepper stepper(text); stepper.next();) {
        // One table is enough for each character, and different characters may come from different
        // tables.
        if (std::ranges::none_of(
                tables, [&](char_table table) { return contains(table, stepper.character()); })) {
            return false;
        }
    }
    return true;
}

}  // namespace lussetBase::m17n
