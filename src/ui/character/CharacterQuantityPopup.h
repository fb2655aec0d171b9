#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "ui/popup/Popup.h"

class CharacterDataLite;

// Asks how many of a stack are meant, and shows what so many are worth.
struct CharacterQuantityPopup {
    struct Value {
        std::string name;
        std::function<int64_t(int quantity)> get;
        // What would be lost, if anything; it takes turns with the name.
        std::string lossName = {};
        std::function<int64_t(int quantity)> getLoss = {};
    };

    std::string title;
    std::vector<Value> values;
    std::string hint;
    std::string yes;
    std::string no;
    int maximum = 0;
    // From 1 on, once the popup is gone.
    std::function<void(int quantity)> chosen;

    static constexpr int LARGEST = 9999;

    Popup create(const CharacterDataLite& character) const;
};
