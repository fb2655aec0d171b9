#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "battle/data/Arguments.h"
#include "battle/data/Criteria.h"

namespace Quest {

// What maps, boosts and supporters do to the strength of characters is asked many times for each
// hit. So Arguments keep these numbers together with their criteria, and read them only once.
struct EffectNumbers : Criteria {
    std::optional<double> coefficient;
    std::optional<int64_t> value;
    std::vector<int> characterIds;
    // It names attributes or types, be it none of them.
    bool isForSome = false;
    // How much of each type of map a character feels.
    std::vector<std::pair<int, double>> mapShares;

    explicit EffectNumbers(const Arguments& arguments);
    // Arguments make all their criteria as EffectNumbers.
    static const EffectNumbers& of(const Arguments& arguments) {
        return static_cast<const EffectNumbers&>(arguments.criteria());
    }

    // Null when the character has no share of his own.
    const double* shareOf(int mapType) const;
};

}  // namespace Quest
