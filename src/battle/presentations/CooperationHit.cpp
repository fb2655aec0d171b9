/*
 * Adds the hit effects at the centre of the window: a single one for "all", or three for a row,
 * each at its own depth between the characters.
 */
#include "battle/presentations/CooperationHit.h"

#include <array>

#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// Where the places of a row lie between the characters.
struct CrewRow {
    const char* location;
    std::array<int, 3> depths;
};
constexpr std::array kCrewRows{CrewRow{"front", {230, 259, 300}}, CrewRow{"back", {210, 219, 250}}};

}  // namespace

void showCooperationHit(BattleRun& run, const std::string& location) {
    const auto add = [&run](const std::string& place, FieldDepth depth) {
        run.elements->add<Effect>("effect_coop_hit_" + place + "_anime_1.ssd",
                                  UtilityForKorvel::getGameWindowCenter(), depth);
    };
    if (location == "all") {
        add(location, FieldDepth::CooperationHit);
    }
    for (const CrewRow& row : kCrewRows) {
        // The location is tested in the loop condition, so "all" or an unknown name adds nothing
        // here. "front" gives effect_coop_hit_front_1_anime_1.ssd at depth 230, then 2 at 259 and
        // 3 at 300.
        for (size_t i = 0; i < row.depths.size() && location == row.location; ++i) {
            add(location + "_" + std::to_string(i + 1), static_cast<FieldDepth>(row.depths[i]));
        }
    }
}

}  // namespace Quest
