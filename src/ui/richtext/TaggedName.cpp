/*
 * Swaps each "<" in the name for the full-width "＜" before formatting; the format's own tags stay
 * as they are.
 */
#include "ui/richtext/TaggedName.h"

#include "framework/core/TextFormat.h"

std::string withName(const std::string& format, const std::string& name) {
    std::string plain;
    for (const char c : name) {
        c == '<' ? plain += "＜" : plain += c;
    }
    return formatText(format, plain.c_str());
}
