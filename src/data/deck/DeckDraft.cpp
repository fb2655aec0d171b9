/*
 * Lets a player change the places of one crew in a copy, and writes the outcome back on request.
 * findFault() tells why a character may not take a place, with the costs, bans and groups judged
 * against the copy as it stands. put() and exchange() change the copy and note the slots they
 * touched; keep() carries just those slots over to the DeckManager. Places from SUPPORTERS on are
 * the supporters of slot 0 and up, which is why that number is taken off in so many lines.
 */
#include "data/deck/DeckDraft.h"

#include <algorithm>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataDetail.h"
#include "data/character/SupportTarget.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/coop/MstCoopBanCharacterModel.h"

DeckDraft::DeckDraft(DeckManager& crews, size_t number)
    : m_crews(crews),
      m_number(number),
      m_deck(crews.getDeck(number)),
      m_mostCost(UserDataManager::getInstance().createUserData().getMaxDeckCost()) {
    if (crews.getType() == DECK_TYPE_MULTI_QUEST_EVENT) {
        // The list stays empty for other kinds of crews, and isBanned() then finds nobody banned.
        m_bannedIds = MstCoopBanCharacterModel::getBanCharacterIds();
    }
}

const DeckCharacter& DeckDraft::at(int place) const {
    return isSupporter(place) ? m_deck.getSupportCharacterData(place - SUPPORTERS)
                              : m_deck.getCharacterData(place);
}

// ---- who may stand there ------------------------------------------------------------------------

bool DeckDraft::isCoopCaptain(int place) const {
    return m_crews.getType() == DECK_TYPE_MULTI_QUEST_EVENT && place == Deck::MULTI_BATTLE_LEADER;
}

int DeckDraft::getCostLeft(int place) const {
    const bool hasFreeCaptain = m_crews.getType() == DECK_TYPE_MULTI_QUEST_EVENT;
    const DeckCharacter& replaced = at(place);
    // Whoever leaves the place gives his cost back: with a limit of 100, a crew of 90 and a
    // replaced member of 20, the new one may cost 30.
    return m_mostCost - m_deck.getSumOfCost(hasFreeCaptain ? Deck::MULTI_BATTLE_LEADER : -1) +
           (replaced ? replaced->cost : 0);
}

bool DeckDraft::isTooDear(const CharacterDataLite& character, int place) const {
    const int left = getCostLeft(place);
    if (character.hasVersusChildCharacters) {
        // Each form has a cost of its own; the player picks one afterwards.
        const auto whole = character.createFullCharacterData();
        if (whole && !whole->childCharacters.empty()) {
            // A versus character is too dear when no form fits: with 30 left, forms of 40 and 25
            // are fine, while 40 and 35 are not. If the forms can't be had, the cost of the
            // character itself decides below.
            return std::ranges::all_of(whole->childCharacters,
                                       [left](const auto& form) { return form.cost > left; });
        }
    }
    return character.cost > left;
}

bool DeckDraft::isBanned(const CharacterDataLite& character, int place) const {
    const int slot = isSupporter(place) ? place - SUPPORTERS : place;
    return !m_bannedIds.empty() &&
           MstCoopBanCharacterModel::isBannedCharacter(character.characterId, slot, m_bannedIds);
}

PlaceFault DeckDraft::findSupportFault(const CharacterDataLite& character, int place) const {
    // The skill is looked at before the main character, so the reason given concerns the supporter
    // himself first. An empty main slot gives NotSupported.
    if (!character.hasSupportSkill() || character.lockedSupportSkill) {
        return PlaceFault::NoSupportSkill;
    }
    if (character.supportSkills.empty() || character.supportSkills.front().level == 0) {
        return PlaceFault::SupportSkillAtZero;
    }
    const DeckCharacter& member = m_deck.getCharacterData(place - SUPPORTERS);
    return member && isSupportTarget(character, *member) ? PlaceFault::None
                                                         : PlaceFault::NotSupported;
}

// Whom a new player chooses in the lesson on his first crew is rare, if anybody is who may stand
// there.
bool DeckDraft::isTooCommon(const CharacterDataLite& character, int place) const {
    constexpr int kFirstCrew = 101;
    constexpr int kChosenInLesson = 1;
    constexpr int kRareEnough = 3;
    // findFault() calls this method again for the others, but they have the needed rarity and fail
    // the second condition, so the calls go no deeper. The cheap conditions stand first to spare
    // the walk through the whole box.
    return place == kChosenInLesson && character.rarity < kRareEnough &&
           TutorialProgress::get() == kFirstCrew &&
           std::ranges::any_of(CharacterBox::all(), [&](const auto& other) {
               return other->rarity >= kRareEnough && findFault(*other, place) == PlaceFault::None;
           });
}

PlaceFault DeckDraft::findFault(const CharacterDataLite& character, int place) const {
    const int slot = isSupporter(place) ? place - SUPPORTERS : place;
    // The order of the checks decides which reason is returned when several apply.
    if (isBanned(character, place)) {
        return PlaceFault::Banned;
    }
    const DeckCharacter& replaced = at(place);
    const bool isReplaced = replaced && replaced->userCharacterId == character.userCharacterId;
    // In the very place another of his forms may be picked.
    const bool isOtherForm = isReplaced &&
                             !(isCoopCaptain(place) && character.hasChildCharacters) &&
                             (replaced->characterId != character.characterId ||
                              replaced->childIndex != character.childIndex);
    if (m_deck.isSameCharacterInDeck(character.userCharacterId) && !isOtherForm) {
        return PlaceFault::InThisCrew;
    }
    if (isTooCommon(character, place)) {
        return PlaceFault::TooCommon;
    }
    if (m_deck.isSameGroupCharacterInDeck(character, slot, !isSupporter(place))) {
        return PlaceFault::SameCharacter;
    }
    if (character.belongsToExceptionalGroup()) {
        return PlaceFault::NoFighter;
    }
    // The second captain costs nothing, so his co-op skill decides and the check of costs below
    // isn't reached.
    if (isCoopCaptain(place)) {
        return character.coopSkillLevel > 0 ? PlaceFault::None : PlaceFault::CoopLocked;
    }
    if (isSupporter(place)) {
        if (const PlaceFault fault = findSupportFault(character, place);
            fault != PlaceFault::None) {
            return fault;
        }
    }
    return isTooDear(character, place) ? PlaceFault::TooDear : PlaceFault::None;
}

// ---- changes ------------------------------------------------------------------------------------

void DeckDraft::put(int place, DeckCharacter member) {
    // A supporter is noted under the slot he stands behind, since keep() copies a slot with both
    // of its places.
    m_changedSlots.insert(isSupporter(place) ? place - SUPPORTERS : place);
    if (isSupporter(place)) {
        m_deck.setSupportCharacterData(place - SUPPORTERS, std::move(member));
        return;
    }
    m_deck.setCharacterData(place, std::move(member));
    // Whoever stood behind the last one may be of no use to this one.
    m_deck.setSupportCharacterData(place, nullptr);
}

void DeckDraft::exchange(int place, int other) {
    // Both numbers have to be main slots, as nothing is taken off here. The supporters move along,
    // so pairs stay together.
    m_changedSlots.insert({place, other});
    m_deck.exchangeCharacterPosition(place, other);
    m_deck.exchangeSupportCharacterPosition(place, other);
}

// Takes over the changed slots only: members in the others may have grown meanwhile.
void DeckDraft::keep() {
    // The crew is fetched afresh instead of written back from the copy. With changes in slots 0
    // and 2, the others stay as the manager has them now.
    Deck now = m_crews.getDeck(m_number);
    for (const int slot : m_changedSlots) {
        now.setSlot(slot, m_deck.getSlot(slot));
    }
    if (!m_changedSlots.empty()) {
        m_crews.setDeck(m_number, now);
        // A second call without new changes writes nothing and so doesn't mark the crew for the
        // server again.
        m_changedSlots.clear();
    }
}
