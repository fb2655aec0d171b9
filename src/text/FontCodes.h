#pragma once

// The codes by which layout tables and labels name the size, colour and place of a text.
// RZLabelTTF derives from this, so they are its types too.
struct FontCodes {
    // Points. Korean shows FONT_PATTERN_12 in 13 points.
    enum FONT_PATTERN : int {
        FONT_PATTERN_7,
        FONT_PATTERN_10,
        FONT_PATTERN_12,
        FONT_PATTERN_16,
        FONT_PATTERN_13,
        FONT_PATTERN_16_B,
        FONT_PATTERN_18,
        FONT_PATTERN_21,
        FONT_PATTERN_11,
        FONT_PATTERN_14,
        FONT_PATTERN_17,
        FONT_PATTERN_8,
        FONT_PATTERN_15,
        FONT_PATTERN_9,
        FONT_PATTERN_NONE,
    };

    enum FONT_ALIGNMENT : int {
        FONT_ALIGNMENT_LEFT = 1,
        FONT_ALIGNMENT_CENTER,
        FONT_ALIGNMENT_RIGHT,
    };

    enum FONT_VERTICAL_ALIGNMENT : int {
        FONT_VERTICAL_ALIGNMENT_TOP = 1,
        FONT_VERTICAL_ALIGNMENT_CENTER,
        FONT_VERTICAL_ALIGNMENT_BOTTOM,
    };

    enum FONT_COLOR : int {
        FONT_COLOR_WHITE,
        FONT_COLOR_NORMAL,
        FONT_COLOR_BLACK,
        FONT_COLOR_RED,
        FONT_COLOR_GREEN,
        FONT_COLOR_YELLOW,
        FONT_COLOR_ORANGE,
        FONT_COLOR_BEIGE,
        FONT_COLOR_PURPLE,
        FONT_COLOR_BLUE,
        FONT_COLOR_DARK_YELLOW,
        FONT_COLOR_DARK_GREEN,
        FONT_COLOR_DARK_RED,
        FONT_COLOR_BROWN,
        FONT_COLOR_LIGHT_BLUE,
        FONT_COLOR_DEEP_ORANGE,
        FONT_COLOR_GREY,
        FONT_COLOR_DARK_GREY,
        FONT_COLOR_ORANGE_NO_SHADOW,
        FONT_COLOR_AMBER,
        FONT_COLOR_RED_ORANGE,
        FONT_COLOR_OCHRE,
        FONT_COLOR_NAVY,
        FONT_COLOR_DARK_PURPLE,
        FONT_COLOR_NONE,
    };
};
