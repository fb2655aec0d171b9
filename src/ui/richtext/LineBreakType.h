#pragma once

// How a text breaks into rows.
enum AUTO_LINE_BREAK_TYPE : int {
    // After so many characters, of which narrow ones count half.
    AUTO_LINE_BREAK_CHARACTERS,
    // The same; in French, text areas leave such a text unbroken.
    AUTO_LINE_BREAK_CHARACTERS_UNLESS_FRENCH,
    // Between words, by their measured width.
    AUTO_LINE_BREAK_WORDS,
    // Wherever a row is full, by the measured width.
    AUTO_LINE_BREAK_FILL,
};
