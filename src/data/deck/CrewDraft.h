#pragma once

#include "data/deck/Deck.h"

// Why somebody can't take a place in a crew, in the order in which it is told.
enum class PlaceFault {
    None,
    Banned,         // in co-op quests
    InThisCrew,     // already, or in the very place
    InOtherCrew,    // of the same party
    TooCommon,      // for the first crew of all
    SameCharacter,  // counts as one with a member
    NoFighter,
    CoopLocked,
    NoSupportSkill,
    SupportSkillAtZero,
    NotSupported,  // would be of no use to the member
    NoLeaderAbility,
    TooDear,
};

// A copy of the crews of one page, in which pickers and reordering change places. Places count from
// 0, the crews of a party one after the other.
class CrewDraft {
public:
    // In crews for quests the supporter of a member stands that many places behind him.
    static constexpr int SUPPORTERS = Deck::SLOTS;
    bool isSupporter(int place) const { return place >= countPlaces(); }

    virtual ~CrewDraft() = default;

    // Without supporters.
    virtual int countPlaces() const = 0;
    // Null for an empty place.
    virtual const DeckCharacter& at(int place) const = 0;
    // Of a character with several forms as a whole only what holds for each of them.
    virtual PlaceFault findFault(const CharacterDataLite& character, int place) const = 0;
    // Whether the player picks one of his forms.
    virtual bool choosesForm(const CharacterDataLite& character) const {
        return character.hasForms();
    }
    // In his chosen form; null empties the place.
    virtual void put(int place, DeckCharacter member) = 0;
    // With their supporters.
    virtual void exchange(int place, int other) = 0;
    // Whoever stands there neither moves nor leaves when the others do.
    virtual bool isFixed(int) const { return false; }
    // The season's rules keep whoever stands there out.
    virtual bool isBanned(int) const { return false; }
    // Has its captain, or a main member.
    virtual bool canStand() const = 0;
    // Puts back the places that have changed. They are saved when the player leaves.
    virtual void keep() = 0;
};
