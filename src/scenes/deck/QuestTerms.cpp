/*
 * Gathers what one quest choice demands of crews, then names the single fault that keeps a crew at
 * home. The constructor reads the rules once, together with the characters already used on the
 * board. For each crew, findFault joins these with the crew's own checks and the caller's verdict
 * on the quest limits.
 */
#include "scenes/deck/QuestTerms.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/deck/DeckChecks.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "scenes/quest/QuestKind.h"

// Members are initialised in the order of their declaration, so boosts must stay declared before
// boostedGlow, which reads it.
QuestTerms::QuestTerms(const Quest::QuestChoice& choice, std::optional<FriendData> helper)
    : quest(QuestDataManager::getQuestInfo(choice.areaId, choice.questId)),
      limits(choice.questId),
      helper(std::move(helper)),
      boosts(Quest::kindOf(choice.areaId).boosts),
      boostedGlow(boosts != EventCharacterBoosts::Event::Score &&
                  choice.raid.questType != Quest::RaidQuest::Type::Normal),
      isAgainstBoss(choice.raid.questType == Quest::RaidQuest::Type::Boss ||
                    choice.raid.questType == Quest::RaidQuest::Type::Rescue),
      m_crews(DeckManager::getInstance(static_cast<DECK_TYPE>(choice.deckType))) {
    // Against the intruder the list stays empty, so hasFought is false for everyone.
    constexpr int kIntruder = 1;
    if (MstAreaModel::isMapGameQuest(choice.areaId) && choice.mapGameBossPosition != kIntruder) {
        const auto ids = UserMapGameModel::getSelf().getUsedCharacterIds();
        m_fought.assign(ids.begin(), ids.end());
    }
}

bool QuestTerms::hasFought(const CharacterDataLite& character) const {
    return std::ranges::count(m_fought, character.characterId) > 0;
}

std::optional<QuestTerms::Fault> QuestTerms::findFault(const Deck& crew,
                                                       const CrewLimits::Verdict& verdict) const {
    // The helper's captain counts like a member: if he has fought, the whole crew is held back.
    const CharacterDataDetail* const leader = getLeader();
    bool haveFought = leader && hasFought(*leader);
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        haveFought |= member && hasFought(*member);
    }
    // The first true entry wins, so the order here is the order of importance. A crew over its
    // cost that also has the same character twice is told CostOver. A lent crew is not held to the
    // cost.
    const std::pair<bool, Fault> faults[] = {
        {!isLent() && hasFault(crew, DeckFault::CostOver), Fault::CostOver},
        {haveFought, Fault::HasFought},
        {hasFault(crew, DeckFault::SupportTarget), Fault::SupportTarget},
        {hasFault(crew, DeckFault::NeedsCaptains), Fault::NeedsCaptain},
        {hasFault(crew, DeckFault::StackableCharacter) || (leader && leader->canOverlap()),
         Fault::StackableCharacter},
        {hasFault(crew, DeckFault::SameCharacter), Fault::SameCharacter},
        {!verdict.isAllowed(), Fault::QuestLimits},
    };
    for (const auto& [isThere, fault] : faults) {
        if (isThere) {
            return fault;
        }
    }
    return std::nullopt;
}
