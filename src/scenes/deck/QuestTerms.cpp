#include "scenes/deck/QuestTerms.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/quest/QuestDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "scenes/quest/QuestKind.h"

QuestTerms::QuestTerms(const Quest::QuestChoice& choice, std::optional<FriendData> helper)
    : quest(QuestDataManager::getQuestInfo(choice.areaId, choice.questId)),
      limits(choice.questId),
      helper(std::move(helper)),
      boosts(Quest::kindOf(choice.areaId).boosts),
      m_crews(DeckManager::getInstance(static_cast<DECK_TYPE>(choice.deckType))),
      m_mostCost(UserDataManager::getInstance().createUserData().getMaxDeckCost()) {
    constexpr int kIntruder = 1;
    if (MstAreaModel::isMapGameQuest(choice.areaId) && choice.mapGameBossPosition != kIntruder) {
        const auto ids = UserMapGameModel::getSelf().getUsedCharacterIds();
        m_fought.assign(ids.begin(), ids.end());
    }
}

bool QuestTerms::hasFought(const CharacterDataLite& character) const {
    return std::ranges::count(m_fought, character.characterId) > 0;
}

std::optional<DeckFault> QuestTerms::findFault(const Deck& crew,
                                               const CrewLimits::Verdict& verdict) const {
    bool haveFought = getLeader() && hasFought(*getLeader());
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        haveFought |= member && hasFought(*member);
    }
    using enum DeckFault;
    const std::pair<bool, DeckFault> faults[] = {
        {!isLent() && crew.getSumOfCost() > m_mostCost, CostOver},
        {haveFought, HasFought},
        {!crew.enableSupportCharacterInDeck(), SupportTarget},
        {!crew.isCaptainExist(), NeedsCaptains},
        {crew.existsStackableCharacterInDeck() || (getLeader() && getLeader()->canOverlap()),
         StackableCharacter},
        {crew.isContainSameCharacter(), SameCharacter},
        {!verdict.isAllowed(), QuestLimits},
    };
    for (const auto& [isThere, fault] : faults) {
        if (isThere) {
            return fault;
        }
    }
    return std::nullopt;
}
