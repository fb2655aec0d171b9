/*
 * Turns an attribute's number into the name of its picture.
 */
#include "ui/character/AttributeSign.h"

#include <iterator>

std::string getAttributeSignFilename(int attribute) {
    constexpr const char* kSigns[] = {"filter_attribute_power.png",
                                      "filter_attribute_technical.png",
                                      "filter_attribute_speed.png", "filter_attribute_heart.png",
                                      "filter_attribute_intellect.png"};
    // Numbers start at 1 and the table at 0, so 3 gives kSigns[2], the speed sign.
    return attribute >= 1 && attribute <= static_cast<int>(std::size(kSigns))
               ? kSigns[attribute - 1]
               : "";
}
