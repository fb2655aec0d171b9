#pragma once

#include <functional>

#include "engine/Node.h"

// The five characters of the home screen, for the player to change.
class MyPageChangeCharacterPopup : public engine::Node {
public:
    // "chosen" gets the place that was tapped.
    static MyPageChangeCharacterPopup* create(std::function<void(int place)> chosen,
                                              std::function<void()> close, int priority);
    bool init(const std::function<void(int place)>& chosen, const std::function<void()>& close,
              int priority);
    using Node::init;
};
