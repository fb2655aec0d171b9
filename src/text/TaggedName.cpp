/*
 * Swaps each "<" in a name for its full-width form, which opens no tag, before the name fills a
 * text.
 */
#include "text/TaggedName.h"

#include "framework/core/TextFormat.h"

std::string withoutTags(const std::string& name) {
    std::string plain;
    for (const char c : name) {
        c == '<' ? plain += "＜" : plain += c;
    }
    return plain;
}

std::string withName(const std::string& format, const std::string& name) {
    return formatText(format, withoutTags(name).c_str());
}
