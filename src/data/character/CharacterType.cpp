/*
 * Turns a group id into a character data type by a table of ranges, of which the first match
 * decides. An id outside all of them is normal.
 */
#include "data/character/CharacterType.h"

namespace {

struct Range {
    int firstGroup;
    int lastGroup;
    int type;  // of the first group
    // Added for each further group: 1 counts types up, -1 counts them down.
    int step = 1;
};

constexpr Range kRanges[] = {
    {7001, 7001, 16},     {20000, 20000, 22},   {100000, 100000, 1},     {100001, 100001, 13},
    {100100, 100100, 14}, {100200, 100200, 17}, {100300, 100300, 18},    {100400, 100402, 19},
    {100500, 100500, 23}, {101004, 101006, 10}, {102001, 102008, 9, -1}, {103000, 103032, 24},
    {103048, 103057, 57}, {103131, 103132, 67},
};

}  // namespace

CHARACTER_DATA_TYPE getCharacterDataType(int groupId) {
    for (const Range& range : kRanges) {
        if (groupId >= range.firstGroup && groupId <= range.lastGroup) {
            // Group 101005 gives 10 + 1 * 1 = 11, and 102003 gives 9 - 1 * 2 = 7.
            return static_cast<CHARACTER_DATA_TYPE>(range.type +
                                                    range.step * (groupId - range.firstGroup));
        }
    }
    return CHARACTER_DATA_NORMAL;
}
