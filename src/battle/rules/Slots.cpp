#include "battle/rules/Slots.h"

namespace Quest {

namespace {

// Codes of the slots that belong to no attribute, and of those that depend on the character's.
constexpr int kFirstSpecial = 89;
constexpr int kLastSpecial = 100;
constexpr int kOwnAttribute = 101;
constexpr int kStrongerAttribute = 102;

Slot strongerThan(Attribute attribute) {
    switch (attribute) {
    case Attribute::Power: return Slot::Speed;
    case Attribute::Technical: return Slot::Power;
    case Attribute::Speed: return Slot::Technical;
    case Attribute::Heart: return Slot::Intellect;
    case Attribute::Intellect: return Slot::Heart;
    default: return Slot::Blank;
    }
}

}  // namespace

Slot slotOf(int code, Attribute attribute) {
    if (code >= kFirstSpecial && code <= kLastSpecial) {
        return static_cast<Slot>(code - kFirstSpecial + static_cast<int>(Slot::Palsy));
    }
    if (code == kStrongerAttribute) {
        return strongerThan(attribute);
    }
    const int slot = code == kOwnAttribute ? static_cast<int>(attribute) : code;
    return slot >= 0 && slot <= static_cast<int>(Slot::Intellect) ? static_cast<Slot>(slot)
                                                                  : Slot::Blank;
}

}  // namespace Quest
