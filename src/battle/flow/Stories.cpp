#include "battle/flow/Stories.h"

#include "framework/core/Log.h"

namespace Quest {

bool tellStory(BattleRun& run, StoryMoment moment) {
    notBuilt("story scenes in battle");
    return false;
}

bool hasStory(const BattleRun& run, StoryMoment moment) {
    return false;
}

}  // namespace Quest
