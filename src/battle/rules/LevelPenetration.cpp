#include "battle/rules/LevelPenetration.h"

#include <algorithm>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

constexpr int64_t kUsualHighest = 100;
constexpr int64_t kMostInAll = 500;

// The captain counts most, supporters least.
int64_t levelsBeyond(const BattleField& field) {
    constexpr int64_t kCaptainWeight = 4;
    constexpr int64_t kSupportersShare = 5;
    int64_t captain = 0;
    int64_t members = 0;
    int64_t supporters = 0;
    field.allies.each([&](const Actor& ally) {
        const int64_t beyond = ally.parameter.level - kUsualHighest;
        if (ally.parameter.isLeader) {
            captain = kCaptainWeight * beyond;
        } else {
            members += beyond;
        }
    });
    field.supports.each(
        [&](const Actor& supporter) { supporters += supporter.parameter.level - kUsualHighest; });
    return std::min(kMostInAll, std::max<int64_t>(0, captain) + std::max<int64_t>(0, members) +
                                    std::max<int64_t>(0, supporters / kSupportersShare));
}

}  // namespace

void setLevelPenetration(Battle& battle) {
    const int64_t levels = levelsBeyond(battle.field);
    const auto& limits = battle.quest.oneTrillionPenetrates;
    const auto found = std::ranges::find_if(limits, [levels](const DamageLimitBreak& limit) {
        return levels >= limit.levelLimitBreakDeckTotalMin &&
               levels <= limit.levelLimitBreakDeckTotalMax;
    });
    if (found != limits.end()) {
        battle.quest.questData2.oneTrillionPenetrateCoefficient = found->coefficient;
    }
}

}  // namespace Quest
