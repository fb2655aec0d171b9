#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <set>
#include <vector>

#include "data/character/CharacterDataDetail.h"

enum DECK_FORMAT {
    DECK_FORMAT_NORMAL = 0,
    DECK_FORMAT_MULTI_QUEST = 1,  // with a second captain, for co-op quests
};

// A place in a crew. Crews share the records of characters, which therefore never change; who wants
// another form of one puts in a changed copy.
using DeckCharacter = std::shared_ptr<const CharacterDataDetail>;

// Who stands at a place of a crew. The game can't build somebody who is newer than the master data:
// his place reads as empty, but is his until somebody else takes it.
struct CrewPlace {
    DeckCharacter member;
    // Of one who can't be built.
    uint64_t hiddenId = 0;
    int hiddenForm = -1;

    bool isTaken() const { return member || hiddenId; }
    // 0 for nobody, and for whoever is lent.
    uint64_t getId() const { return member ? member->userCharacterId : hiddenId; }
    int getForm() const { return member ? member->childIndex : hiddenForm; }
};

// A crew: a captain and others in the main slots, one supporter behind each, and a ship.
class Deck {
public:
    static constexpr int SLOTS = 6;
    static constexpr int CAPTAIN = 0;
    static constexpr int MULTI_BATTLE_LEADER = 1;

    struct Slot {
        CrewPlace main;
        CrewPlace support;
    };

    explicit Deck(DECK_FORMAT format = DECK_FORMAT_NORMAL) : m_format(format) {}

    uint64_t shipUniqueId = 0;  // of an owned ship
    int lentShipId = 0;         // of one that belongs to nobody here: in trial and partners' crews

    DECK_FORMAT getFormat() const { return m_format; }
    int getSlotCount() const { return m_format == DECK_FORMAT_MULTI_QUEST ? 6 : 5; }

    // Null for an empty slot and for none at all. A supporter without a main character counts as
    // not there.
    const DeckCharacter& getCharacterData(int slot) const;
    const DeckCharacter& getSupportCharacterData(int slot) const;
    void setCharacterData(int slot, DeckCharacter character);
    void setSupportCharacterData(int slot, DeckCharacter character);
    // Also tells of members whom the game can't build.
    const Slot& getSlot(int slot) const;
    void setSlot(int slot, Slot places);
    // Of all who belong to the player.
    std::set<uint64_t> getMemberIds() const;
    void clearDeck();
    void exchangeCharacterPosition(int slot, int otherSlot);
    void exchangeSupportCharacterPosition(int slot, int otherSlot);

    bool isCaptainExist() const { return getCharacterData(CAPTAIN) != nullptr; }
    // In co-op crews; null in others.
    const DeckCharacter& getMultiBattleLeaderCharacterData() const;
    void setMultiBattleLeaderCharacterData(DeckCharacter leader);
    // 0 when the master data don't know the ship.
    int getShipId() const;

    // "ignored" is a slot that is left out with its supporter.
    int getSumOfCost(int ignored = -1) const;
    int getSumOfHealth() const;
    int getSumOfHeal() const;
    int getSumOfCombo() const;

    // By the player's id of the character, 0 for an empty slot; -1 when it is in none.
    int getCharacterPosition(uint64_t userCharacterId, int ignored = -1) const;
    int getSupportCharacterPosition(uint64_t userCharacterId) const;
    bool isSameCharacterInDeck(uint64_t userCharacterId) const;
    // Which forms of a versus character are in the main slots.
    std::vector<int> getSameCharactersInDeckForVersus(uint64_t userCharacterId) const;

    // Whether two of the crew count as one character.
    bool isContainSameCharacter() const;
    // The same for one who is to take a place, as a supporter or not.
    bool isSameGroupCharacterInDeck(const CharacterDataLite& character, int slot,
                                    bool isMain) const;
    bool isSameGroupMainCharacterInDeck(const CharacterDataLite& character, int slot) const;
    bool checkCanSupportMainCharacter(const CharacterDataLite& character, int slot) const;
    // All supporters are of use to their main characters.
    bool enableSupportCharacterInDeck() const;
    bool existsStackableCharacterInDeck() const;

private:
    bool isSlot(int slot) const { return slot >= 0 && slot < getSlotCount(); }
    template <class Number>
    int sumOf(const Number& number, int ignored = -1) const;

    DECK_FORMAT m_format;
    std::array<Slot, SLOTS> m_slots;
    DeckCharacter m_lentLeader;
};

// A crew that a trial quest lends to the player.
struct TrialDeck {
    int trialDeckId = -1;
    Deck deck;
    DeckCharacter friendCharacter;
};
