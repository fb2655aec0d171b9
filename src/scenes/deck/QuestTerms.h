#pragma once

#include <optional>
#include <vector>

#include "battle/data/QuestChoice.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/deck/CrewLimits.h"
#include "data/deck/DeckManager.h"
#include "data/quest/QuestInfo.h"
#include "data/social/FriendData.h"

// What the chosen quest and its helper mean for the crews that could go. Read once for all of them.
class QuestTerms {
public:
    QuestTerms(const Quest::QuestChoice& choice, std::optional<FriendData> helper);

    const QuestInfo quest;
    const CrewLimits limits;
    const std::optional<FriendData> helper;
    // The event that makes characters stronger there.
    const EventCharacterBoosts::Event boosts;
    // Whether these characters are marked: not for usual quests, nor for a raid's ordinary ones.
    const bool boostedGlow;
    // A raid's usual boss, also that of a call for help: only he leaves more to stronger crews.
    const bool isAgainstBoss;

    // What keeps a crew from going, in the order in which the player is told.
    enum class Fault {
        CostOver,
        HasFought,  // on the board
        SupportTarget,
        NeedsCaptain,
        StackableCharacter,
        SameCharacter,
        QuestLimits,  // the quest wants others
    };

    DeckManager& getCrews() const { return m_crews; }
    bool isLent() const { return m_crews.getTrialDeckData() != nullptr; }
    // The helper's captain; null without a helper.
    const CharacterDataDetail* getLeader() const { return helper ? helper->leader.get() : nullptr; }

    // Whoever has fought on the board can't do so again, but against the intruder.
    bool hasFought(const CharacterDataLite& character) const;
    std::optional<Fault> findFault(const Deck& crew, const CrewLimits::Verdict& verdict) const;

private:
    DeckManager& m_crews;
    std::vector<int64_t> m_fought;
};
