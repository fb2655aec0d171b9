/*
 * Turns the change of a figure into a film of its digits: the figure and the digit count pick the
 * film's file, then the film's digit textures, and for a loss its signs, are swapped for those of
 * the actual number.
 */
#include "scenes/growth/RisingNumber.h"

#include <algorithm>
#include <cstdlib>

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"

namespace {

struct Film {
    const char* file;
    bool isPlus;
};

// The index is the value of RisingFigure, so both lists must keep the same order.
constexpr Film kFilms[] = {
    {"reinforce_2nd_05_numbers01_character_lv_%02d.ssd", false},
    {"reinforce_2nd_05_numbers02_skill_lv_%02d.ssd", false},
    {"reinforce_2nd_05_numbers03_hit_point_%02d.ssd", false},
    {"plus_wataame_count_hit_point_%02d.ssd", true},
    {"reinforce_2nd_05_numbers04_attack_%02d.ssd", false},
    {"plus_wataame_count_attack_%02d.ssd", true},
    {"reinforce_2nd_05_numbers05_recover_%02d.ssd", false},
    {"plus_wataame_count_recover_%02d.ssd", true},
    {"plus_wataame_count_%02d.ssd", true},
};

// The films have a place for each digit, from the units on.
constexpr const char* kDigits[] = {
    "reinforce_plus_number_04one.png", "reinforce_plus_number_03ten.png",
    "reinforce_plus_number_02hundred.png", "reinforce_plus_number_01thousand.png"};

// Zero counts as one digit, and 12345 as four, since the films have no more places.
int countDigits(int number) {
    const auto count = static_cast<int>(std::to_string(number).size());
    return std::min(count, static_cast<int>(std::size(kDigits)));
}

}  // namespace

RZSSPlayer* createRisingNumber(RisingFigure figure, int change) {
    const auto& [file, isPlus] = kFilms[static_cast<size_t>(figure)];
    const bool isLess = change < 0;
    int rest = std::abs(change);
    int count = countDigits(rest);
    // A plus film gets no more places than the highest plus value needs.
    if (isPlus) {
        const int most = UserDataManager::getInstance().createUserData().getMaxPlusValue();
        count = std::min(count, countDigits(most));
    }
    RZSSTextureChangeData changes;
    if (isLess) {
        changes = {{"reinforce_plus_symbol.png", "reinforce_minus_symbol.png"},
                   {"plus_wataame_symbol.png", "reinforce_minus_symbol.png"}};
    }
    const char* const kind = isLess ? "minus" : isPlus ? "wataame" : "plus";
    for (const char* const place : kDigits) {
        // Only places above the highest digit are blanked, so zeros within the number stay: -120
        // gives 0, 2 and 1 from the units on, then none. A change of 0 blanks all four.
        changes.emplace_back(
            place, rest == 0 ? "reinforce_number_none.png"
                             : formatText("reinforce_%s_number_%1d.png", kind, rest % 10));
        rest /= 10;
    }
    return RZSSPlayer::create(formatText(file, count), 1, changes);
}
