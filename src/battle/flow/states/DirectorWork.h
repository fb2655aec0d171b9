#pragma once

#include <vector>

// What the director does in its states, for the table in DirectorStates.cpp. Each answers whether
// it is done; otherwise it is asked again with the next tick. Those that answer nothing lead on.
namespace Quest {
class BattleRun;
struct CharacterRecord;
}  // namespace Quest

namespace Quest::states {

// ---- BattleStart.cpp ----
bool explainNext(BattleRun& run);
bool showTitle(BattleRun& run);
bool showRaidSupporter(BattleRun& run);
bool showAllianceSupporter(BattleRun& run);
bool showSupporters(BattleRun& run);
bool openFirstWave(BattleRun& run);

// ---- Waves.cpp ----
bool tellWaveStory(BattleRun& run);
bool startNextWave(BattleRun& run);
bool tellStoryBeforeFight(BattleRun& run);
bool warnOfBoss(BattleRun& run);
bool showWave(BattleRun& run);
bool tellStoryOfEnemies(BattleRun& run);
bool setUpWave(BattleRun& run);
// Also those who are called into the running wave.
void addEnemies(BattleRun& run, const std::vector<CharacterRecord>& records);
bool chat(BattleRun& run);
// Allies who begin the battle in another form; one may show how he changes.
bool showFirstForm(BattleRun& run);
bool changeAtSight(BattleRun& run);
bool changeUnseen(BattleRun& run);
void openBySkills(BattleRun& run);
// What this player's crew does as the wave opens waits for his first turn in it.
void holdOpening(Battle& battle);
bool useNextSkillOfItself(BattleRun& run);
void endOpening(BattleRun& run);
bool decideWhoBegins(BattleRun& run);

// ---- PlayerTurn.cpp ----
// Those who answer the turn's beginning; not in one that was handed over.
void letEnemiesReact(BattleRun& run);
bool startPlayerTurn(BattleRun& run);
bool playPlayerTurn(BattleRun& run);
bool closePlayerTurn(BattleRun& run);
void goOnAfterPlayerTurn(BattleRun& run);
bool payForHunger(BattleRun& run);
void goOnAfterHunger(BattleRun& run);

// ---- EnemyTurn.cpp ----
bool playEnemyTurn(BattleRun& run);
bool playEnemiesAfterTurn(BattleRun& run);
// A toy that is about to become himself again.
void announceFreedToy(BattleRun& run);
void announceEndOfTurn(BattleRun& run);
bool endAttacks(BattleRun& run);
void healAfterAttacks(BattleRun& run);
bool healCollected(BattleRun& run);
void goOnAfterHealing(BattleRun& run);
bool passEnemyTurn(BattleRun& run);
bool hurtParty(BattleRun& run);
bool explodeBombs(BattleRun& run);
bool applyMapEffect(BattleRun& run);
// An enemy has called somebody since the player's last turn.
void announceHelp(BattleRun& run);
bool startNextTurn(BattleRun& run);

// ---- Interludes.cpp ----
bool answerAsSupporters(BattleRun& run);
bool answerAsCaptains(BattleRun& run);
bool answerPartysHealth(BattleRun& run);
bool answerAsEnemies(BattleRun& run);
bool showExceedSkills(BattleRun& run);

// ---- Coop.cpp ----
bool waitForServer(BattleRun& run);
bool startCoopTurn(BattleRun& run);
bool watchPartner(BattleRun& run);
bool offerToLeave(BattleRun& run);
bool takeGifts(BattleRun& run);
// The partner is there again, or the player waits for him.
void goOnWaiting(BattleRun& run);

// ---- Revival.cpp ----
bool showWaveAgain(BattleRun& run);
void goOnFighting(BattleRun& run);

// ---- QuestEnd.cpp ----
bool tellLastStory(BattleRun& run);
bool showClear(BattleRun& run);
bool isLeft(BattleRun& run);
bool fadeOut(BattleRun& run);

}  // namespace Quest::states
