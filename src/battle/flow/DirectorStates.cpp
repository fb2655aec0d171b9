#include <algorithm>
#include <array>

#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/StateRule.h"
#include "battle/flow/states/States.h"

namespace Quest {
namespace {

using enum DirectorState;
using namespace states;

template <DirectorState STATE>
void go(BattleRun& run) {
    run.logic->enter(STATE);
}

void openWaves(BattleRun& run) {
    openFirstWave(run);
    run.logic->enter(WaitWaveIntro);
}

void exit(BattleRun& run) {
    run.logic->exit();
}

const std::vector<StateRule> kRules{
    {Initialized, {}, [](BattleRun&) { return false; }, {}, nullptr},

    // ---- the battle begins ----
    {StartTips, {Wait::Tip}, nullptr, {}, go<StartTitle>},
    {StartTitle, {Wait::Story, Wait::Fade}, showTitle, {}, go<WaitTitle>},
    {WaitTitle, {Wait::Title}, nullptr, {}, go<BattleStartSupportSkills>},
    {BattleStartSupportSkills, {Wait::Message}, showSupporters, {Wait::Supporter}, openWaves},

    // ---- from one wave to the next ----
    {WaveEndWait, {Wait::TurnDamage, Wait::Resist, Wait::Drop}, tellWaveStory, {}, go<WaveScript>},
    {WaveScript, {Wait::Story}, startNextWave, {}, go<PostWaveScript>},
    {PostWaveScript, {Wait::Scroll, Wait::PartyBar}, tellStoryBeforeFight, {}, nullptr},
    {BossWarning, {Wait::Story}, warnOfBoss, {}, go<WaitWaveIntro>},
    {WaveNumberAfterScript, {Wait::Story}, showWave, {}, go<WaitWaveIntro>},
    {WaitWaveIntro, {Wait::Intro}, tellStoryOfEnemies, {}, go<WaveSetup>},
    {WaveSetup, {Wait::Story}, setUpWave, {Wait::Entrance}, go<WaveBattleStart>},
    {WaveBattleStart, {Wait::Story}, decideWhoBegins, {}, nullptr},

    // ---- the player's turn ----
    {PlayerTurnStart,
     {Wait::Story, Wait::Exchange, Wait::Fortress, Wait::Resist, Wait::Guts},
     startPlayerTurn,
     {},
     go<PlayerTurn>},
    {PlayerTurn, {Wait::Clash}, playPlayerTurn, {}, nullptr},
    {PlayerTurnEnd,
     {Wait::Resist, Wait::TurnDamage, Wait::PartyBar, Wait::Total},
     closePlayerTurn,
     {},
     nullptr},

    // ---- the enemies' turn ----
    {EnemyTurn, {Wait::Story, Wait::Exchange, Wait::Resist}, playEnemyTurn, {}, go<EnemyTurnAfter>},
    {EnemyTurnAfter, {}, playEnemiesAfterTurn, {}, go<AttacksEnd>},
    {AttacksEnd,
     {Wait::TurnDamage, Wait::Guts, Wait::Resist, Wait::PartyBar},
     endAttacks,
     {},
     nullptr},
    {EnemyTurnEnd, {Wait::Resist, Wait::TurnDamage, Wait::Change}, startNextTurn, {}, nullptr},

    // ---- the end ----
    {LastWaveCleared, {Wait::Total}, tellLastStory, {}, go<QuestClear>},
    {QuestClear, {Wait::Total, Wait::Story}, showClear, {}, go<QuestEnd>},
    {QuestEnd, {}, isLeft, {}, go<QuestExit>},
    {QuestExit, {}, fadeOut, {Wait::Fade, Wait::Story}, exit},
};

}  // namespace

const StateRule& ruleOf(DirectorState state) {
    const auto found = std::find_if(kRules.begin(), kRules.end(),
                                    [state](const StateRule& rule) { return rule.state == state; });
    return found == kRules.end() ? kRules.front() : *found;
}

}  // namespace Quest
