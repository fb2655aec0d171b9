#pragma once

// A picture with digits and signs, in code order from the first one on; cells in points. The ones
// that have a font type are in ui/label/NumberFonts.h, which is made from number-fonts.tsv.
struct NumberFont {
    const char* file;
    float cellWidth;
    float cellHeight;
    char32_t firstCharacter;
};
