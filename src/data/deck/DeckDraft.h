/*
 * Declares the draft of a quest crew behind the CrewDraft interface: callers ask findFault() about
 * a place, change it with put() or exchange(), and end with keep(). Until then the manager's crew
 * stays as it was, because the work is done on a copy. The manager is held by reference and has to
 * outlive the draft.
 */
#pragma once

#include <set>
#include <vector>

#include "data/deck/CrewDraft.h"
#include "data/deck/DeckManager.h"

// A crew for quests while its places are changed.
class DeckDraft : public CrewDraft {
public:
    DeckDraft(DeckManager& crews, size_t number);

    int countPlaces() const override { return m_deck.getSlotCount(); }
    const DeckCharacter& at(int place) const override;
    PlaceFault findFault(const CharacterDataLite& character, int place) const override;
    void put(int place, DeckCharacter member) override;
    void exchange(int place, int other) override;
    bool isFixed(int place) const override { return isCoopCaptain(place); }
    // An empty place is never banned.
    bool isBanned(int place) const override { return at(place) && isBanned(*at(place), place); }
    bool canStand() const override { return m_deck.isCaptainExist(); }
    void keep() override;

    const Deck& getDeck() const { return m_deck; }

private:
    bool isCoopCaptain(int place) const;
    bool isBanned(const CharacterDataLite& character, int place) const;
    // What a new member at this place may cost.
    int getCostLeft(int place) const;
    PlaceFault findSupportFault(const CharacterDataLite& character, int place) const;
    bool isTooDear(const CharacterDataLite& character, int place) const;
    bool isTooCommon(const CharacterDataLite& character, int place) const;

    DeckManager& m_crews;
    const size_t m_number;
    Deck m_deck;
    // Slots, not places: a changed supporter is noted under his main character's number.
    std::set<int> m_changedSlots;
    const int m_mostCost;
    std::vector<int64_t> m_bannedIds;  // in co-op quests
};
