#include "ui/richtext/RZTextParser.h"

#include "ui/text/RZLanguage.h"

AUTO_LINE_BREAK_TYPE RZTextParser::getCurrentLanguageAutoLineBreakType() {
    switch (RZLanguage::getCurrentLanguage()) {
    case RZLanguage::LANGUAGE_ENGLISH:
    case RZLanguage::LANGUAGE_FRENCH: return AUTO_LINE_BREAK_WORDS;
    case RZLanguage::LANGUAGE_KOREAN: return AUTO_LINE_BREAK_FILL;
    default: return AUTO_LINE_BREAK_CHARACTERS;
    }
}
