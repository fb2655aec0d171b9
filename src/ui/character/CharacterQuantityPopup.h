#pragma once

#include <cstdint>
#include <functional>
#include <string>

class CharacterDataLite;
class RZPopupWindow;

// Asks how many of a stack are meant, and shows what so many are worth.
struct CharacterQuantityPopup {
    std::string title;
    std::string valueName;
    std::function<int64_t(int quantity)> getValue;
    std::string hint;
    std::string yes;
    std::string no;
    int maximum = 0;
    // From 1 on.
    std::function<void(int quantity)> chosen;
    std::function<void()> cancelled;

    static constexpr int LARGEST = 9999;

    RZPopupWindow* create(const CharacterDataLite& character, int priority) const;
};
