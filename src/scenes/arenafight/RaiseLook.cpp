/*
 * Turns the number and value of a raise into picture names and levels by means of one table, and
 * draws both on a node. Numbers outside the table give an empty name and level 0, so callers may
 * ask about any number.
 */
#include "scenes/arenafight/RaiseLook.h"

#include <cstdlib>
#include <iterator>

#include "arenafight/state/Fighter.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/Digits.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

struct Row {
    const char* word;
    int level;
};

// By the numbers of the values, from 1 on; those without a word only have levels.
constexpr Row kRows[]{{"attack", 75}, {"cure", 50},      {"strength", 250}, {"defence", 25},
                      {"speed", 5},   {"KnockBack", 50}, {"miss", 25},      {"avoid", 50},
                      {"guard", 50},  {"critical", 50},  {"attribute", 50}, {"SP_speed", 3},
                      {nullptr, 0},   {nullptr, 600},    {nullptr, 0},      {nullptr, 0},
                      {nullptr, 20}};

const Row* rowOf(int raise) {
    // Raises count from 1, so raise 1 is the first row, "attack". The size is cast to keep the
    // comparison signed.
    return raise >= 1 && raise <= static_cast<int>(std::size(kRows)) ? &kRows[raise - 1] : nullptr;
}

std::string pictureOf(const char* start, int raise, int value) {
    const Row* const row = rowOf(raise);
    return row && row->word
               ? std::string(start) + row->word + (isLossOf(raise, value) ? "_down.png" : "_up.png")
               : std::string();
}

}  // namespace

bool isLossOf(int raise, int value) {
    // More misses are bad for a fighter, so here a value above 0 is the loss. For all others 0
    // counts as a loss too.
    return raise == static_cast<int>(Raise::Miss) ? value > 0 : value <= 0;
}

std::string raisePicture(int raise, int value) {
    return pictureOf("zurovez_eraro_", raise, value);
}

std::string raiseChipPicture(int raise, int value) {
    return pictureOf("pbattle_icon_", raise, value);
}

int raiseLevel(int raise, int value) {
    const Row* const row = rowOf(raise);
    // Rounds towards zero: with a step of 75, an attack of 160 gives 2, -160 gives -2 and 74 gives
    // 0. Rows with a step of 0 are caught before the division.
    return row && row->level > 0 ? value / row->level : 0;
}

void addRaise(engine::Node& parent, int raise, int level, const engine::Point& place,
              const NumberFont& font) {
    constexpr engine::Point kAbove{0, 9};
    // The level can stand in for the value, as only its sign matters for the picture. The digits
    // leave the sign out, since the picture already tells up from down.
    addPicture(parent, raiseChipPicture(raise, level), place, 0);
    addDigits(parent, font, std::abs(level), place + kAbove, 1);
}

}  // namespace arenafight
