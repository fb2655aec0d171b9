/*
 * Fills both halves with random bits in one call and prints them as hexadecimal, first half first.
 */
#include "framework/core/LT_UUID.h"

namespace lussetBase::Data {

LT_UUID LT_UUID::create() {
    LT_UUID uuid;
    ::arc4random_buf(&uuid, sizeof(uuid));
    return uuid;
}

std::string LT_UUID::toGuidString() const {
    std::string text = toString();
    // From the back, so that a dash shifts none of the offsets still to come.
    for (const size_t at : {20, 16, 12, 8}) {
        text.insert(at, 1, '-');
    }
    return text;
}

std::string LT_UUID::toString() const {
    char text[33];
    std::snprintf(text, sizeof(text), "%016llx%016llx", static_cast<unsigned long long>(first),
                  static_cast<unsigned long long>(second));
    return text;
}

}  // namespace lussetBase::Data
