/*
 * Keeps a crew as slots, each with a main member and the supporter behind him, and answers from
 * them what screens and rules ask: sums, positions, duplicates, who supports whom. A slot number
 * out of range reads as empty and is ignored when written. A supporter is handed out and adds his
 * cost only while his slot has a main member, though he may be stored without one. A leader lent
 * from outside is kept beside the slots and enters no sum or search.
 */
#include "data/deck/Deck.h"

#include <algorithm>

#include "data/character/CharacterGroups.h"
#include "data/character/SupportTarget.h"
#include "data/ship/ShipDataManager.h"

namespace {

// The getters return references, so the empty answer needs an object that outlives the call.
const DeckCharacter kNobody;

// An empty place counts as id 0, as does a character without an id of the player's. Looking for 0
// therefore finds the first such place.
bool isThat(const DeckCharacter& character, uint64_t userCharacterId) {
    return (character ? character->userCharacterId : 0) == userCharacterId;
}

bool isIdentical(const DeckCharacter& member, const CharacterDataLite& character) {
    return member && CharacterGroups::isIdentical(*member, character);
}

}  // namespace

const DeckCharacter& Deck::getCharacterData(int slot) const {
    return getSlot(slot).main.member;
}

const DeckCharacter& Deck::getSupportCharacterData(int slot) const {
    // Hides a supporter who is stored without a main member, as can happen between two exchanges.
    return getSlot(slot).main.member ? getSlot(slot).support.member : kNobody;
}

const Deck::Slot& Deck::getSlot(int slot) const {
    static const Slot none;
    return isSlot(slot) ? m_slots[slot] : none;
}

void Deck::setSlot(int slot, Slot places) {
    if (isSlot(slot)) {
        // Without a main character there is no supporter either.
        m_slots[slot] = places.main.isTaken() ? std::move(places) : Slot();
    }
}

std::set<uint64_t> Deck::getMemberIds() const {
    std::set<uint64_t> ids;
    for (const auto& [main, support] : m_slots) {
        if (main.isTaken()) {
            // A place without a character of the player's gives 0, which is taken out once after
            // the loop.
            ids.insert({main.getId(), support.getId()});
        }
    }
    ids.erase(0);
    return ids;
}

void Deck::setCharacterData(int slot, DeckCharacter character) {
    // A new main member keeps the supporter of the one before, whether or not he fits;
    // enableSupportCharacterInDeck() tells that. Null empties both places.
    setSlot(slot, {{std::move(character)}, getSlot(slot).support});
}

void Deck::setSupportCharacterData(int slot, DeckCharacter character) {
    if (isSlot(slot)) {
        // Asks for no main member: a supporter set first stays hidden until one is set.
        m_slots[slot].support = {std::move(character)};
    }
}

void Deck::clearDeck() {
    // The ship isn't touched.
    m_slots = {};
    m_lentLeader = nullptr;
}

void Deck::exchangeCharacterPosition(int slot, int otherSlot) {
    if (isSlot(slot) && isSlot(otherSlot)) {
        // Moves the main members alone. To move a pair, the supporters have to be exchanged as
        // well; in between each stands behind the other's member.
        std::swap(m_slots[slot].main, m_slots[otherSlot].main);
    }
}

void Deck::exchangeSupportCharacterPosition(int slot, int otherSlot) {
    if (isSlot(slot) && isSlot(otherSlot)) {
        std::swap(m_slots[slot].support, m_slots[otherSlot].support);
    }
}

// In the format for multi quests the leader is one of the crew, and counts in sums and searches.
const DeckCharacter& Deck::getMultiBattleLeaderCharacterData() const {
    return m_format == DECK_FORMAT_MULTI_QUEST ? getCharacterData(MULTI_BATTLE_LEADER)
                                               : m_lentLeader;
}

// Writes to where the getter reads for the same format, so the format has to be set before the
// leader.
void Deck::setMultiBattleLeaderCharacterData(DeckCharacter leader) {
    if (m_format == DECK_FORMAT_MULTI_QUEST) {
        setCharacterData(MULTI_BATTLE_LEADER, std::move(leader));
    } else {
        m_lentLeader = std::move(leader);
    }
}

int Deck::getShipId() const {
    // A lent ship goes before the player's own and is a ship's id already. The player's ship is
    // known by its unique id and has to be translated; without one the Brightsail stands in.
    return lentShipId ? lentShipId
                      : ShipDataManager::getShipId(
                            shipUniqueId ? shipUniqueId : ShipDataManager::getBrightsailUniqueId());
}

// Calls the function only for slots with a main member, so what is passed in may use him without
// asking. The supporter may still be null.
template <class Number>
int Deck::sumOf(const Number& number, int ignored) const {
    int sum = 0;
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        if (slot != ignored && m_slots[slot].main.member) {
            sum += number(m_slots[slot]);
        }
    }
    return sum;
}

// The ignored slot is left out with its supporter: if slot 2 has a member of 20 and a supporter of
// 10, ignoring it takes 30 off.
int Deck::getSumOfCost(int ignored) const {
    return sumOf(
        [](const Slot& slot) {
            const DeckCharacter& support = slot.support.member;
            return slot.main.member->cost + (support ? support->cost : 0);
        },
        ignored);
}

int Deck::getSumOfHealth() const {
    return sumOf([](const Slot& slot) { return slot.main.member->health; });
}

int Deck::getSumOfHeal() const {
    // Single values may be negative and reduce the others, but the whole never falls below 0: 100
    // and -30 give 70, 100 and -150 give 0.
    return std::max(sumOf([](const Slot& slot) { return slot.main.member->restoration; }), 0);
}

int Deck::getSumOfCombo() const {
    return sumOf([](const Slot& slot) { return slot.main.member->comboNum; });
}

// The first match in slot order, or -1. The ignored slot lets a caller look for the same character
// elsewhere.
int Deck::getCharacterPosition(uint64_t userCharacterId, int ignored) const {
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        if (slot != ignored && isThat(m_slots[slot].main.member, userCharacterId)) {
            return slot;
        }
    }
    return -1;
}

int Deck::getSupportCharacterPosition(uint64_t userCharacterId) const {
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        // Looks at the stored supporter directly, so one without a main member is found as well.
        if (isThat(m_slots[slot].support.member, userCharacterId)) {
            return slot;
        }
    }
    return -1;
}

bool Deck::isSameCharacterInDeck(uint64_t userCharacterId) const {
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        const Slot& places = m_slots[slot];
        // Unlike the position searches, 0 is never found here, so empty places don't pass for a
        // match.
        if (userCharacterId && places.main.isTaken() &&
            (places.main.getId() == userCharacterId || places.support.getId() == userCharacterId)) {
            return true;
        }
    }
    return false;
}

// Several forms of one owned character can stand in the crew under the same id. The set gives each
// index once, in rising order.
std::vector<int> Deck::getSameCharactersInDeckForVersus(uint64_t userCharacterId) const {
    std::set<int> forms;
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        const DeckCharacter& character = getCharacterData(slot);
        if (character && character->isVersusForm() && isThat(character, userCharacterId)) {
            forms.insert(character->childIndex);
        }
    }
    return {forms.begin(), forms.end()};
}

// Compares each character, supporters included, with those before him, so each pair is looked at
// once and the first match ends the search.
bool Deck::isContainSameCharacter() const {
    std::vector<const CharacterDataLite*> crew;
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        for (const DeckCharacter& member :
             {getCharacterData(slot), getSupportCharacterData(slot)}) {
            if (!member) {
                continue;
            }
            if (std::ranges::any_of(crew, [&member](const CharacterDataLite* other) {
                    return CharacterGroups::isIdentical(*other, *member);
                })) {
                return true;
            }
            crew.push_back(member.get());
        }
    }
    return false;
}

// Leaves out just the place that is to be filled, not its whole slot. With slot 2 replaced as
// main, its member is passed over, but its supporter still counts as a duplicate.
bool Deck::isSameGroupCharacterInDeck(const CharacterDataLite& character, int replaced,
                                      bool isMain) const {
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        const bool isReplaced = slot == replaced;
        if ((!(isReplaced && isMain) && isIdentical(getCharacterData(slot), character)) ||
            (!(isReplaced && !isMain) && isIdentical(getSupportCharacterData(slot), character))) {
            return true;
        }
    }
    return false;
}

// Compares by group alone and looks at no supporters, so it can answer differently from the check
// above.
bool Deck::isSameGroupMainCharacterInDeck(const CharacterDataLite& character, int replaced) const {
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        const DeckCharacter& member = getCharacterData(slot);
        if (slot != replaced && member &&
            CharacterGroups::isIdentical(member->groupId, character.groupId)) {
            return true;
        }
    }
    return false;
}

// Nobody can support an empty place.
bool Deck::checkCanSupportMainCharacter(const CharacterDataLite& character, int slot) const {
    const DeckCharacter& main = getCharacterData(slot);
    return main && isSupportTarget(character, *main);
}

// Slots without a supporter have nothing to fail, so a crew with none at all passes.
bool Deck::enableSupportCharacterInDeck() const {
    for (int slot = 0; slot < getSlotCount(); ++slot) {
        const DeckCharacter& support = getSupportCharacterData(slot);
        if (support && !checkCanSupportMainCharacter(*support, slot)) {
            return false;
        }
    }
    return true;
}

// Uses the sum as a count of main members who can overlap; supporters aren't asked.
bool Deck::existsStackableCharacterInDeck() const {
    return sumOf([](const Slot& slot) { return slot.main.member->canOverlap() ? 1 : 0; }) > 0;
}
