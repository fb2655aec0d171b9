/*
 * Sums up the party's attacks in one animation, by exchanging its placeholder pictures for the
 * digits of the damage and of the combo count. showTotalDamage() removes the chain count, caps
 * both numbers and leaves when either is zero. A second animation follows for a combined party
 * whose taps were all perfect.
 */
#include "battle/effects/TotalDamage.h"

#include <algorithm>
#include <string>

#include "battle/actors/Battle.h"
#include "battle/effects/ChainCount.h"
#include "battle/effects/DigitPictures.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr int kMostCombos = 99;
constexpr size_t kUsualDigits = 12;
constexpr size_t kMostDigits = 15;
constexpr const char* kNothing = "total_combo_null.png";

// The higher a digit counts, the more it shines.
std::string pictureOf(char digit, size_t power) {
    // Powers 0 to 7 get the plain digits, 8 to 11 the "billion_" ones and 12 upwards the
    // "trillion_" ones.
    const char* const kind = power < 8 ? "" : power < kUsualDigits ? "billion_" : "trillion_";
    return std::string("total_damage_") + kind + digit + ".png";
}

// The leading digit stands in the last place, those that are not needed stay empty.
RZSSTextureChangeData picturesOf(const std::string& digits, int combos) {
    RZSSTextureChangeData changes;
    const size_t places = digits.size() > kUsualDigits ? kMostDigits : kUsualDigits;
    for (size_t place = 0; place < places; ++place) {
        // For "1234" there are 12 places: place 8 gets power 0 and the 4, place 11 gets power 3
        // and the 1. Below place 8 the unsigned result wraps round, so it may be used only where
        // isUsed holds.
        const size_t power = place + digits.size() - places;
        const bool isUsed = place + digits.size() >= places;
        changes.emplace_back(
            "total_damage_set_1" + zeros(static_cast<int>(place)) + ".png",
            isUsed ? pictureOf(digits[digits.size() - 1 - power], power) : kNothing);
    }
    const auto combo = [](int digit) { return std::to_string(digit) + "_total_combo.png"; };
    // 37 puts the 7 in the "01" picture and the 3 in the "10" picture. A single digit goes into
    // the "10" picture and leaves the other one empty.
    const bool isLong = combos >= 10;
    changes.emplace_back("01_result_combo.png", isLong ? combo(combos % 10) : kNothing);
    changes.emplace_back("10_result_combo.png", combo(isLong ? combos / 10 : combos));
    return changes;
}

}  // namespace

void showTotalDamage(BattleRun& run) {
    // This comes before the early return, so the chain count goes even when there is no total to
    // show.
    hideChain(run);
    const TapTurn& taps = run.battle->taps;
    const int64_t damage = std::min(taps.damage.total, MOST_SHOWN);
    const int combos = std::min(taps.comboCount, kMostCombos);
    if (damage <= 0 || combos <= 0) {
        return;
    }
    const std::string digits = std::to_string(damage);
    run.elements
        ->add<Effect>(digits.size() > kUsualDigits ? "result_total_2.ssd" : "result_total.ssd",
                      UtilityForKorvel::getGameWindowCenter(), ScreenDepth::Total,
                      picturesOf(digits, combos))
        ->hold(Wait::Total);
    // Each attack needs its tap, also the last one.
    if (run.battle->field.isCombined() && !taps.tapResults.empty() &&
        std::ssize(taps.tapResults) >= taps.attackCount &&
        std::ranges::all_of(taps.tapResults,
                            [](Timing timing) { return timing == Timing::Perfect; })) {
        run.elements->add<Effect>("combine_allperfect_anim.ssd",
                                  UtilityForKorvel::getGameWindowCenter(), ScreenDepth::Total);
    }
}

}  // namespace Quest
