#include "battle/effects/DamageNumber.h"
#include "battle/elements/Places.h"

#include <algorithm>
#include <cstdio>

namespace Quest {
namespace {

constexpr int64_t kMost = 999'999'999'999'999;

std::string digitsOf(const Blow& blow) {
    return std::to_string(std::clamp<int64_t>(blow.amount, 0, kMost));
}

// The animations have a part for each digit, whose picture is the number 1 with as many zeros as
// digits follow.
RZSSTextureChangeData picturesOf(const std::string& digits) {
    RZSSTextureChangeData changes;
    for (size_t i = 0; i < digits.size(); ++i) {
        const std::string zeros(digits.size() - 1 - i, '0');
        changes.emplace_back("quest_damage_m_1" + zeros + ".png",
                             std::string("quest_damage_m0_0") + digits[i] + ".png");
    }
    return changes;
}

// Blows against the party show beside its bar.
bool isBesidePartyBar(const Blow& blow) {
    return blow.target && blow.target->team == Team::Allies && blow.place != NumberPlace::OnTarget;
}

engine::Point placeOf(const Blow& blow) {
    if (!blow.target) {
        return {};
    }
    if (isBesidePartyBar(blow)) {
        const float y = blow.place == NumberPlace::High  ? 325
                        : blow.place == NumberPlace::Low ? 265
                                                         : 295;
        return {75, y};
    }
    return standOf(*blow.target);
}

}  // namespace

DamageNumber::DamageNumber(BattleRun& run, const Blow& blow)
    : Effect(run, "damage_m_" + std::string(digitsOf(blow).size(), '0') + ".ssd", placeOf(blow),
             FieldDepth::DamageNumber, picturesOf(digitsOf(blow))) {
    if (player() && isBesidePartyBar(blow)) {
        player()->setScale(1.5f);
    }
}

}  // namespace Quest
