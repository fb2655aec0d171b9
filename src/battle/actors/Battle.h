#pragma once

#include <array>
#include <utility>
#include <vector>

#include "battle/actors/ActionMemory.h"
#include "battle/actors/Evaluators.h"
#include "battle/actors/Party.h"
#include "battle/actors/TapTurn.h"
#include "battle/actors/TeamStatus.h"
#include "battle/actors/Territory.h"
#include "battle/data/BattleRandom.h"
#include "battle/data/Progress.h"
#include "battle/data/QuestData.h"

namespace Quest {

// What stands on the field. The partner of a battle for two has one of his own.
struct BattleField {
    Party allies;
    // The supporter of each ally, at the same place.
    Party supports;
    Party enemies;
    TeamStatus status;
    std::vector<Territory> territories;

    Party& party(Team team) { return team == Team::Enemies ? enemies : allies; }
    const Party& party(Team team) const { return team == Team::Enemies ? enemies : allies; }
    // Its members fight as one.
    bool isCombined() const;

    // Null when there is none.
    const Actor* captain() const;
    const Actor* friendCaptain() const;
    const Actor* partnerCaptain() const;
    // The ally who is the fortress while there is one.
    const Actor* fortressActor() const;
    Actor* captain() { return const_cast<Actor*>(std::as_const(*this).captain()); }
    Actor* friendCaptain() { return const_cast<Actor*>(std::as_const(*this).friendCaptain()); }
    Actor* partnerCaptain() { return const_cast<Actor*>(std::as_const(*this).partnerCaptain()); }
    Actor* fortressActor() { return const_cast<Actor*>(std::as_const(*this).fortressActor()); }
};

// Which captains have saved their party already: its own, and a guest.
struct UsedRescues {
    std::array<bool, 2> revival{};
    std::array<bool, 2> guts{};
    std::array<bool, 2> tolu{};
};

// What has happened in the turn; saved with the battle.
struct TurnMarks : UsedRescues {
    bool firstAttackRequested = false;
    bool hasAttackedForTurnCountdown = false;
    bool turnActionTaken = false;
    // A movie skill has begun, and whose; -1 without one.
    bool resumeFlag = false;
    int resumeValue = -1;
};

// All data of one battle. It is handed to whoever asks; nothing global holds any of it.
struct Battle {
    QuestData quest;
    Progress progress;
    BattleField field;
    // The partner's side as it was received last; its enemies are copies of ours.
    BattleField partner;
    UsedRescues partnersRescues;
    TurnMarks marks;
    TapTurn taps;
    BattleRandom random;
    Evaluators evaluators;
    ActionMemory memory;
    // On whose side of a battle for two the character stands.
    BattleField& fieldOf(const Actor& actor) { return actor.isPartners ? partner : field; }
    const BattleField& fieldOf(const Actor& actor) const {
        return actor.isPartners ? partner : field;
    }
    const Deck& deckOf(const Actor& ally) const {
        return ally.isPartners ? quest.multiBattleData.partnerDeck : quest.allyDeck;
    }
    const UsedRescues& rescuesOf(const Actor& captain) const {
        return captain.isPartners ? partnersRescues : marks;
    }

    // Whose turn it is.
    Team turn = Team::Allies;

    bool isCoop() const { return quest.isMultiBattle(); }
    bool isLastWave() const { return progress.wave + 1 >= static_cast<int>(quest.waves.size()); }
    const Wave* wave() const {
        return progress.wave < static_cast<int>(quest.waves.size()) ? &quest.waves[progress.wave]
                                                                    : nullptr;
    }
    // Nobody of the team is at anything, and no tapped ally waits to begin.
    bool allStopped(Team team) const;
};

}  // namespace Quest
