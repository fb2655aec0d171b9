#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/actors/SavedActor.h"
#include "battle/actors/SavedMemory.h"

namespace Quest {

// A battle as it is kept for a player who may leave the game at any moment.
struct BattleSave {
    QuestData quest;
    Progress progress;
    TeamStatus status;
    // Six of each, whoever stands there.
    std::vector<SavedActor> allies;
    std::vector<SavedActor> supports;
    std::vector<SavedActor> enemies;
    TurnMarks marks;
    std::vector<Territory> territories;
    SavedMemory memory;
    // How far a movie skill has come that was running.
    int movieStep = 0;
    // Whose it was in a battle for two, as the server counts them; 0 when nobody knew.
    int turn = 0;
    // It was given to the partner without being played.
    bool isSkipped = false;

    BattleSave() = default;
    explicit BattleSave(const Battle& battle);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        auto& marks = self.marks;
        listFields(field, self.quest, self.progress, self.status, self.allies, self.supports,
                   self.enemies, marks.firstAttackRequested, marks.hasAttackedForTurnCountdown,
                   marks.turnActionTaken, marks.revival[0], marks.revival[1], marks.guts[0],
                   marks.guts[1], marks.tolu[0], marks.tolu[1], marks.resumeFlag, marks.resumeValue,
                   self.quest.raid, part<FortressStatus>(self.status),
                   part<ExceedEffects>(self.status), part<TeamEffects>(self.status),
                   self.territories, self.memory, self.turn, self.isSkipped);
    }
};

// One for each place, whoever stands there.
std::vector<SavedActor> saveParty(const Party& party);

// States may come from a game that knew fewer values.
void completeState(AbnormalState& state);

// Keeps the battle as it stands. Battles for two are kept by keepCoopBattle() only. "now" waits
// until it is written. False when it can't be.
bool keepBattle(const Battle& battle, bool now);
void keepCoopBattle(const Battle& battle, int turn, bool isSkipped = false);
// Of a battle for two only what was paid since it was kept. False when it can't be.
bool keepCoopPayment(const QuestData::ContinueState& payment);
// Only how far the running movie skill has come.
void keepMovieStep(int step);
void forgetKeptBattle();

// Whether a battle of this version of the game is there; others are put aside.
bool isBattleKept();
// Nothing when there is none or it is damaged; then it is put aside.
std::optional<BattleSave> loadKeptBattle();
// The player wants to go on: counts until the next save how often that didn't work out.
void countResume();
bool hasFailedToResume();

// Hands a kept battle over: all but its characters, who are built from their records first. Then
// resumeAllies() and, once the wave stands, resumeEnemies() bring them back to where they were.
void resumeBattle(Battle& battle, const BattleSave& save);
// False when the save knows none of them.
bool resumeAllies(Battle& battle, const BattleSave& save);
void resumeEnemies(Battle& battle, const std::vector<SavedActor>& enemies);
// Enemies that had been called into the wave, at the places where they stood. Those who had made
// room for them have to lie down first.
void layDownReplaced(Battle& battle, const std::vector<SavedActor>& enemies);
std::vector<CharacterRecord> calledEnemies(const Battle& battle,
                                           const std::vector<SavedActor>& enemies);

}  // namespace Quest
