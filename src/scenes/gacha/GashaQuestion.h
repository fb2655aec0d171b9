#pragma once

#include <functional>

#include "data/gacha/DrawWay.h"

class RZPopupWindow;
namespace engine {
class Node;
}

// Asks how the player wants to draw: a button for each way, with its price.
namespace GashaQuestion {

struct Options {
    const OfferedGasha& gasha;
    const UserDataObject& user;
    // Asked below a draw's result, where only the draw of many is offered.
    bool isUnderResult = false;
    std::function<void(const DrawWay& way)> choose;
    std::function<void()> leave;
};
RZPopupWindow* create(const Options& options);

}  // namespace GashaQuestion
