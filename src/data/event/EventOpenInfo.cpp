/*
 * Translates between the types of events that can be opened again and the names of their price
 * categories. One table serves both ways.
 */
#include "data/event/EventOpenInfo.h"

#include <algorithm>
#include <iterator>

// The index is the value in EVENT_OPEN_TYPE, so both must keep the same order: "ClashEasy" stands
// at 3, as EVENT_OPEN_CLASH_EASY does.
static constexpr const char* kCategories[] = {"",
                                              "ClashHard",
                                              "ClashNormal",
                                              "ClashEasy",
                                              "ColosseumChaos",
                                              "ColosseumUnderground",
                                              "ColosseumExhibition",
                                              "Adventure",
                                              "Adventure::Colosseum"};

const char* getCategoryString(EVENT_OPEN_TYPE type) {
    // The index isn't checked, so the type must be one of the enum's values.
    return kCategories[type];
}

EVENT_OPEN_TYPE getEventOpenType(std::string_view category) {
    const auto found = std::ranges::find(kCategories, category);
    // Names that the table doesn't have become EVENT_OPEN_NONE.
    return found == std::end(kCategories) ? EVENT_OPEN_NONE
                                          : EVENT_OPEN_TYPE(found - std::begin(kCategories));
}
