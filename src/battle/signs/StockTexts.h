#pragma once

#include <cstddef>
#include <string>

namespace Quest {

class Arguments;

// What somebody has put by, as a condition names it by its "stock_type": one that nobody knows
// counts as the first.
struct StockText {
    std::size_t type = 0;
    // With a place for the number.
    std::string text;
};
StockText stockTextOfSkill(const Arguments& condition);
StockText stockTextOfCaptain(const Arguments& condition);

}  // namespace Quest
