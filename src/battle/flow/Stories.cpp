/*
 * Picks the story scene that is due at a given moment of the battle and puts it on the screen. A
 * scenario is due when it hasn't been played, one of its timings fits the moment and wave, and all
 * its conditions hold for the field as it stands. Both entry points share that search, but only
 * telling a story changes anything: it sets the scenario's played flag, which keeps it from coming
 * twice.
 */
#include "battle/flow/Stories.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/StoryScene.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"

namespace Quest {
namespace {

// The fraction is cut off: 299 of 1000 health is 29 percent and so below a limit of 30, while 300
// of 1000 isn't.
int percentOf(const Actor& actor) {
    const auto& parameter = actor.parameter;
    return parameter.maxHealth > 0 ? static_cast<int>(parameter.health * 100 / parameter.maxHealth)
                                   : 0;
}

// The server knows allies by their characters, and each enemy by an id of its own.
bool isAlly(const Actor& actor, int id) {
    return !actor.isBlownAway() && actor.parameter.characterId == id;
}
bool isEnemy(const Actor& actor, int id) {
    return actor.parameter.userCharacterId == static_cast<uint64_t>(id);
}

// An unknown condition never keeps a story back, one without what it needs always does.
bool holds(const ScenarioCondition& condition, const BattleField& field) {
    const std::vector<int>& args = condition.args;
    // Types 30 and 40 take a list of ids, the others from 10 to 60 an id and a limit. The list
    // needs at least one entry, since all_of is true for an empty one.
    const size_t needed = condition.type == 30 || condition.type == 40   ? 1
                          : condition.type >= 10 && condition.type <= 60 ? 2
                                                                         : 0;
    if (args.size() < needed) {
        return false;
    }
    const int id = args.empty() ? 0 : args[0];
    const int limit = args.size() > 1 ? args[1] : 0;
    switch (condition.type) {
    case 10:
        return field.allies.find(
            [&](const Actor& ally) { return isAlly(ally, id) && percentOf(ally) < limit; });
    case 20:
        return field.enemies.find(
            [&](const Actor& enemy) { return isEnemy(enemy, id) && percentOf(enemy) < limit; });
    case 30:
        return std::ranges::all_of(args, [&](int each) {
            return field.allies.find([&](const Actor& ally) { return isAlly(ally, each); });
        });
    case 40:
        return std::ranges::all_of(args, [&](int each) {
            return field.enemies.find(
                [&](const Actor& enemy) { return isEnemy(enemy, each) && enemy.isDead(); });
        });
    case 50:
        return field.enemies.find([&](const Actor& enemy) {
            return isEnemy(enemy, id) && enemy.isDead() && enemy.enemyAI.attackTurns <= limit;
        });
    case 60:
        return field.allies.find([&](const Actor& ally) {
            return isAlly(ally, id) && ally.status.actionState == ActionState::UsesSkill &&
                   ally.skill.skillId == limit;
        });
    default: return true;
    }
}

bool isDue(const Scenario& scenario, const Battle& battle, StoryMoment moment) {
    const int wave = battle.wave() ? battle.wave()->number : 0;
    const bool isOfAnyWave = moment == StoryMoment::QuestWon || moment == StoryMoment::Leaving;
    // Timing arguments 70 and 2 fit TurnBegins in wave 2 only, while a lone 90 fits QuestWon in
    // whatever wave.
    const auto isNow = [&](const ScenarioTiming& timing) {
        return !timing.args.empty() && timing.args[0] == static_cast<int>(moment) &&
               (isOfAnyWave || (timing.args.size() > 1 && timing.args[1] == wave));
    };
    return !scenario.played && std::ranges::any_of(scenario.timings, isNow) &&
           std::ranges::all_of(scenario.conditions, [&battle](const ScenarioCondition& condition) {
               return holds(condition, battle.field);
           });
}

// Where several are due, the first in the quest's order wins. The pointer leads into the quest's
// own list, so tellStory can mark the scenario there.
Scenario* findStory(const BattleRun& run, StoryMoment moment) {
    Battle& battle = *run.battle;
    const auto found = std::ranges::find_if(battle.quest.scenarios, [&](const Scenario& scenario) {
        return isDue(scenario, battle, moment);
    });
    return found == battle.quest.scenarios.end() ? nullptr : &*found;
}

}  // namespace

bool tellStory(BattleRun& run, StoryMoment moment) {
    // While a scene runs nothing is marked, so a story that is due now can still be told by a
    // later call.
    Scenario* story = run.waits->any({Wait::Story}) ? nullptr : findStory(run, moment);
    if (story) {
        story->played = true;
        run.elements->add<StoryScene>(*story);
    }
    return story;
}

bool hasStory(const BattleRun& run, StoryMoment moment) {
    return findStory(run, moment);
}

}  // namespace Quest
