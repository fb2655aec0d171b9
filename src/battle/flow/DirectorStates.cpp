/*
 * Holds the table by which the battle goes from state to state. A rule names its state, the waits
 * that have to be over before its work, the work itself, the waits that follow it, and the step
 * that leads on; some have one more function at the end. Work and steps are plain functions that
 * take the BattleRun and change the state through run.logic. Where a rule has null for its step,
 * the table itself names no state to follow. Interludes don't name one either: their steps end in
 * endInterlude(). ruleOf() finds the rule for a state.
 */
#include <algorithm>

#include "battle/effects/EarnedHealing.h"
#include "battle/effects/MapEffects.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/StateRule.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/passives/CrewSkills.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

using enum DirectorState;
using namespace states;

// The state is a template argument, so go<StartTitle> is a function of its own that needs nothing
// but the BattleRun. It fits into the same field of a rule as a function written out by hand, such
// as goOnAfterHunger.
template <DirectorState STATE>
void go(BattleRun& run) {
    // The steps in the table aren't the only way into a state. finishTurn() enters EnemyTurn,
    // winWave() enters HungryDamage or SorbelHeal, and loseBattle() enters QuestEnd. Whoever
    // renames, moves or drops a state has to look there too.
    run.logic->enter(STATE);
}

template <DirectorState STATE>
void nextHarm(BattleRun& run) {
    // Here STATE is the harm that has just been done, not the one to come. enterNextHarm() takes
    // the first harm that is due and whose state has a greater value, so the order in the enum
    // DirectorState decides what can follow. After BombExplosion only MapTurnEndEffect is left,
    // and after that the way leads to WaveEndWait when the wave is over, else to EnemyTurnEnd. A
    // wrong STATE could repeat a harm or pass one over.
    enterNextHarm(run, STATE);
}

void openWaves(BattleRun& run) {
    openFirstWave(run);
    // The first wave goes straight to its intro, past the states from WaveEndWait to
    // WaveNumberAfterScript that lie between one wave and the next.
    run.logic->enter(WaitWaveIntro);
}

void goBack(BattleRun& run) {
    // Names no state, so the same step serves for all interludes, whether supporters, captains or
    // enemies answer in them.
    run.logic->endInterlude();
}

void startFight(BattleRun& run) {
    // An opening has two ways out, this one after AutoActivate and goBackFromOpening() after
    // CoopAutoActivate. Both have to end it before they change the state; what is added to the end
    // of an opening belongs in endOpening(), so that both get it.
    endOpening(run);
    run.logic->enter(WaveBattleStart);
}

void goBackFromOpening(BattleRun& run) {
    endOpening(run);
    run.logic->endInterlude();
}

void exit(BattleRun& run) {
    // Who has fallen and hurries away still tells his partner, who would wait for him.
    constexpr int kPatience = 8 * BattleRun::TICKS_PER_SECOND;
    // One of three things is enough to leave: there is no partner, nothing is being sent to him
    // any more, or more than eight seconds have gone by in this state. The last one keeps a lost
    // connection from holding the player here for ever. As long as none of them is true the call
    // changes nothing, so it has to be made again until one is.
    if (!run.partner || !run.partner->isSending() || run.logic->ticksInState() > kPatience) {
        run.logic->exit();
    }
}

void announceEndOfWave(BattleRun& run) {
    showEarnedHealing(run);
    // The healing is shown in any case, the freed toy only when this player doesn't follow his
    // partner's turn. Without a partner followsPartner() is false, so a player on his own sees
    // both.
    if (!followsPartner(run)) {
        announceFreedToy(run);
    }
}

// Before an interlude plays, all else has come to rest.
const std::vector<Wait> kRest{Wait::Story,  Wait::PartyBar, Wait::Resist,
                              Wait::Choice, Wait::Skill,    Wait::Exchange,
                              Wait::Change, Wait::Entrance, Wait::Supporter};

// One skill that works as a wave opens is over before the next begins.
const std::vector<Wait> kOpening{Wait::Story,    Wait::Tip,   Wait::Message,    Wait::Exchange,
                                 Wait::Entrance, Wait::Skill, Wait::TurnDamage, Wait::Choice};

// The README of the battle tells in what order a turn's things come.
const std::vector<StateRule> kRules{
    {Initialized, {}, [](BattleRun&) { return false; }, {}, nullptr},

    // ---- the battle begins ----
    {WaitCoopReady, {}, waitForServer, {}, go<StartTips>},
    {StartTips, {Wait::Story, Wait::Fade, Wait::Tip}, explainNext, {}, go<StartTitle>},
    {StartTitle, {Wait::Story, Wait::Fade}, showTitle, {}, go<WaitTitle>},
    {WaitTitle, {Wait::Title}, nullptr, {}, go<VinclaSupportCutin>},
    {VinclaSupportCutin,
     {Wait::Message},
     showRaidSupporter,
     {Wait::Supporter},
     go<AllianceSupportCutin>},
    {AllianceSupportCutin,
     {Wait::Message},
     showAllianceSupporter,
     {Wait::Supporter},
     go<BattleStartSupportSkills>},
    {BattleStartSupportSkills, {Wait::Message}, showSupporters, {Wait::Supporter}, openWaves},

    // ---- from one wave to the next ----
    {WaveEndWait,
     {Wait::TurnDamage, Wait::Resist, Wait::Drop, Wait::Skill},
     tellWaveStory,
     {},
     go<WaveScript>},
    {WaveScript,
     {Wait::Story, Wait::TurnDamage, Wait::Total, Wait::Skill},
     startNextWave,
     {},
     go<PostWaveScript>,
     announceEndOfWave},
    {PostWaveScript, {Wait::Scroll, Wait::PartyBar}, tellStoryBeforeFight, {}, nullptr},
    {BossWarning, {Wait::Story}, warnOfBoss, {}, go<WaitWaveIntro>},
    {WaveNumberAfterScript, {Wait::Story}, showWave, {}, go<WaitWaveIntro>},
    {WaitWaveIntro, {Wait::Intro}, tellStoryOfEnemies, {}, go<WaveSetup>},
    {WaveSetup, {Wait::Story}, setUpWave, {}, go<MissionMessage>},
    {MissionMessage, {Wait::Message}, chat, {}, go<AppearanceTransformCheck>},
    {AppearanceTransformCheck, {}, showFirstForm, {Wait::Skill}, go<TransformSetup>},
    {TransformSetup, {}, changeAtSight, {Wait::Change}, go<ChangeSetup>},
    {ChangeSetup, {}, changeUnseen, {Wait::Change}, go<AutoActivateSequence>},
    {AutoActivateSequence, {}, nullptr, {}, openBySkills},
    {AutoActivate, kOpening, useNextSkillOfItself, {}, startFight},
    {WaveBattleStart, {Wait::Story}, decideWhoBegins, {}, nullptr},

    // ---- the player's turn ----
    {PlayerTurnStart,
     {Wait::Story, Wait::Exchange, Wait::Fortress, Wait::Resist, Wait::Guts, Wait::Entrance,
      Wait::Skill, Wait::Change, Wait::Choice},
     startPlayerTurn,
     {},
     go<PlayerTurn>,
     letEnemiesReact},
    {PlayerTurn, {Wait::Clash}, playPlayerTurn, {}, nullptr},
    {PlayerTurnEnd,
     {Wait::Resist, Wait::TurnDamage, Wait::PartyBar},
     closePlayerTurn,
     {},
     goOnAfterPlayerTurn,
     showBlowsAfterAttacks},
    {HungryDamage, {Wait::TurnDamage}, payForHunger, {Wait::PartyBar}, goOnAfterHunger, showHunger},

    // ---- the enemies' turn ----
    {EnemyTurn, {Wait::Story, Wait::Exchange, Wait::Resist}, playEnemyTurn, {}, go<EnemyTurnAfter>},
    {EnemyTurnAfter, {}, playEnemiesAfterTurn, {}, go<AttacksEnd>},
    {AttacksEnd,
     {Wait::TurnDamage, Wait::Guts, Wait::Resist, Wait::PartyBar, Wait::Skill},
     endAttacks,
     {Wait::PartyBar, Wait::Skill},
     healAfterAttacks,
     announceEndOfTurn},
    {SorbelHeal,
     {Wait::TurnDamage, Wait::PartyBar, Wait::Skill},
     healCollected,
     {Wait::PartyBar},
     goOnAfterHealing,
     showCollected},
    {EnemyTurnPasses,
     {Wait::TurnDamage, Wait::PartyBar, Wait::Skill},
     passEnemyTurn,
     {},
     nullptr,
     showHarmToParty},

    // ---- a battle for two ----
    {CoopTurnStart,
     {Wait::Story, Wait::Exchange, Wait::Fortress, Wait::Resist, Wait::Entrance, Wait::Skill,
      Wait::Change, Wait::Choice},
     startCoopTurn,
     {},
     go<CoopPartnerTurn>},
    {CoopPartnerTurn, {}, watchPartner, {}, nullptr},
    {CoopPlayerTurnStart,
     {Wait::Story, Wait::Exchange, Wait::Fortress, Wait::Resist, Wait::Guts, Wait::Entrance,
      Wait::Skill, Wait::Change, Wait::Choice},
     startPlayerTurn,
     {},
     go<PlayerTurn>,
     // No reaction here: the enemies react only to a turn that follows theirs.
     [](BattleRun& run) { drawCrewGuts(*run.battle); }},
    {CoopPartnerRetire, {Wait::Menu}, offerToLeave, {}, [](BattleRun&) {}},
    {CoopSkillEffect, kRest, takeGifts, {Wait::Skill, Wait::PartyBar}, goBack},
    {CoopAutoActivate, kOpening, useNextSkillOfItself, {}, goBackFromOpening},

    // ---- between two turns or waves ----
    {HurtSelfTurnEnd,
     {Wait::PartyBar, Wait::TurnDamage},
     hurtParty,
     {Wait::TurnDamage},
     nextHarm<HurtSelfTurnEnd>,
     showSelfHarm},
    {BombExplosion,
     {Wait::PartyBar, Wait::TurnDamage},
     explodeBombs,
     {Wait::TurnDamage},
     nextHarm<BombExplosion>},
    {MapTurnEndEffect,
     {Wait::PartyBar, Wait::TurnDamage},
     applyMapEffect,
     {Wait::TurnDamage},
     nextHarm<MapTurnEndEffect>,
     showMapStrike},
    {EnemyTurnEnd,
     {Wait::Resist, Wait::TurnDamage, Wait::Change, Wait::Choice},
     startNextTurn,
     {},
     nullptr},

    // ---- interludes ----
    {SupportSkillEffect, kRest, answerAsSupporters, {Wait::Supporter}, goBack},
    {CanExceedSkillEffect, kRest, showExceedSkills, {Wait::Skill}, goBack},
    {WaitLateHpConditionEffect, kRest, answerPartysHealth, {Wait::Skill}, goBack},
    {UsedMemberSkillTrigger, kRest, answerAsCaptains, {Wait::Skill}, goBack},
    {ActivateJsonFromAbnormalState, kRest, answerAsCaptains, {Wait::Skill}, goBack},
    {ActivateJsonSpecificSkillUse, kRest, answerAsCaptains, {Wait::Skill}, goBack},
    {SkillBreaking, {Wait::Resist, Wait::Guts, Wait::Skill}, answerAsEnemies, {}, goBack},
    {ExceedBreaking, {Wait::Resist, Wait::Guts, Wait::Skill}, answerAsEnemies, {}, goBack},
    {AbnormalStateBreaking, {Wait::Resist, Wait::Guts, Wait::Skill}, answerAsEnemies, {}, goBack},

    // ---- a fallen party goes on ----
    {Continue, {Wait::PartyBar, Wait::Resist}, showWaveAgain, {Wait::Intro}, goOnFighting},
    {ToluResurrection, {Wait::PartyBar, Wait::Resist}, nullptr, {}, goOnFighting},

    // ---- the end ----
    {LastWaveCleared, {Wait::Total}, tellLastStory, {}, go<QuestClear>},
    {QuestClear, {Wait::Total, Wait::Story}, showClear, {}, go<QuestEnd>},
    {QuestEnd, {}, isLeft, {}, go<QuestExit>},
    {QuestExit, {}, fadeOut, {Wait::Fade, Wait::Story}, exit},
};

}  // namespace

// Searches by state, so the order of the table serves the reader, with one exception: its first
// rule is also the answer for a state that has none. That rule belongs to Initialized, its work
// answers false and it has no step, so it leads nowhere by itself. Another rule put in front of it
// would be used for all states without one. If a state had two rules, the first would win. The
// reference stays valid while the program runs, but the table is built at start-up, so static
// objects in other files mustn't call this while they are being made.
const StateRule& ruleOf(DirectorState state) {
    const auto found = std::find_if(kRules.begin(), kRules.end(),
                                    [state](const StateRule& rule) { return rule.state == state; });
    return found == kRules.end() ? kRules.front() : *found;
}

}  // namespace Quest
