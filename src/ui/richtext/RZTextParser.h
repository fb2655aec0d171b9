#pragma once

#include "ui/richtext/LineBreakType.h"

class RZTextParser {
public:
    // The rule that texts of the current language follow.
    static AUTO_LINE_BREAK_TYPE getCurrentLanguageAutoLineBreakType();
};
