/*
 * Gives each part of an icon a fixed number and maps that number to a drawing height. The number
 * serves as the child's tag, by which a part can be found again, while getZOrder() settles what
 * covers what. The two are independent: a new part needs a place in the enum, and a case in the
 * switch unless the default height suits it.
 */
#pragma once

// The parts of a character's icon. They are its children and have these tags; getZOrder() tells
// what lies over what.
enum CharacterIconPart : int {
    PART_NEW = 0,
    PART_PLACEHOLDER = 1,
    PART_NUMBER = 2,  // of a selection, or its captain's mark
    PART_USED = 3,
    PART_PICTURE = 4,
    PART_PLUS = 5,
    PART_TEAM_SKILLS = 6,
    PART_OPTION_SKILL_GLOW = 7,
    PART_EFFECT_PENCIL = 8,
    PART_MULTIPLIED = 9,
    PART_OVERLAP_ARROW = 10,
    PART_OVERLAP_LINE_UPPER = 11,
    PART_OVERLAP_LINE_LOWER = 12,
    PART_EXCLAMATION = 13,
    PART_EVENT_BOOST = 14,
    PART_SUPPORT = 15,
    PART_SUPPORT_GROWTH_GLOW = 16,
    PART_STYLE = 17,
    PART_EXCEED_ICON = 18,
    PART_EXCEED_CROSS = 19,
    PART_EXCEED_EFFECT = 20,
    PART_DUPLICATE = 21,
    PART_RECOMMENDED = 22,
    PART_EVENT_OPEN = 23,
    PART_NOT_HAD = 24,
    PART_EVENT_BEING_HELD = 25,
    // From here on the numbers follow by counting, so this one is 26 and PART_BOOST_COVER 27. A
    // part put in between shifts those after it; one added at the end doesn't.
    PART_CHILD_ICON,
    PART_BOOST_COVER,
    PART_GROWING_FRAME,
    PART_POTENTIAL_MAX_FRAME,
    PART_EXTENSION_MAX_FRAME,
    PART_VERSUS,
    PART_FAVORITE,
    PART_TYPE,
    PART_SUB_TYPE,
    PART_EVOLUTION_GLOW,
    PART_SAME_SKILL_GLOW,
    PART_POTENTIAL_GLOW,
    PART_PENCIL_ANIMATION,
    PART_LIMIT_BREAK,
    PART_ARENA_LIMIT_BREAK,
    PART_COIN_GLOW,
    PART_MULTI_SELECT,
    PART_BLACK,
    PART_STATUS,  // over the cost, or chosen as the base
    PART_SAME_CHARACTER_BONUS,
    PART_LABEL,
    PART_QUANTITY,
};

// Takes an int, so a child's tag can be passed as it is.
constexpr int getZOrder(int part) {
    switch (part) {
    case PART_PLACEHOLDER: return 10;
    case PART_PICTURE: return 11;
    case PART_CHILD_ICON: return 12;
    case PART_BOOST_COVER: return 13;
    case PART_POTENTIAL_MAX_FRAME:
    case PART_EXTENSION_MAX_FRAME: return 14;
    case PART_TEAM_SKILLS: return 16;
    case PART_LIMIT_BREAK: return 17;
    case PART_ARENA_LIMIT_BREAK: return 18;
    case PART_SUPPORT:
    case PART_EFFECT_PENCIL: return 20;
    case PART_SUPPORT_GROWTH_GLOW: return 21;
    case PART_OPTION_SKILL_GLOW: return 22;
    case PART_STYLE: return 23;
    case PART_PLUS:
    case PART_MULTIPLIED: return 24;
    case PART_COIN_GLOW: return 25;
    case PART_MULTI_SELECT: return 26;
    case PART_BLACK: return 27;
    case PART_NUMBER:
    case PART_USED:
    case PART_STATUS:
    case PART_OVERLAP_LINE_UPPER:
    case PART_OVERLAP_LINE_LOWER:
    case PART_SAME_CHARACTER_BONUS: return 28;
    case PART_OVERLAP_ARROW:
    case PART_LABEL:
    case PART_QUANTITY: return 29;
    // Parts without a case, such as PART_TYPE and PART_FAVORITE, lie above the frames at 14 and
    // below the team skills at 16.
    default: return 15;
    }
}
