#pragma once

#include <vector>

#include "battle/data/CharacterRecord.h"

namespace Quest {

// A crew, with all forms that its members can take.
struct Deck {
    std::vector<CharacterRecord> members;
    std::vector<CharacterRecord> supportCharacters;
    std::vector<CharacterRecord> subStatuses;
    std::vector<CharacterRecord> combinationStatuses;
    std::vector<CharacterRecord> childCharacters;
    int shipId = 0;
    // Who stood at each place as the battle began; two in one place exchange their records.
    std::vector<int> firstCharacters;
    // What they cost then with their supporters, and without a friend.
    int cost = 0;
    int ownCost = 0;

    // Of several characters in one place: all of them as one. Null for who stands alone.
    const CharacterRecord* wholeOf(int place) const;

    // Whether its cost lies between the two numbers that a condition names.
    bool costsWithin(const std::vector<int>& range, bool withFriend) const;

    // In a battle for two the first character is the partner's captain.
    void read(yajl_val characters, yajl_val speeches, bool hasPartner);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.members, self.supportCharacters, self.subStatuses,
                   self.combinationStatuses, self.childCharacters, self.shipId,
                   self.firstCharacters, self.cost, self.ownCost);
    }

private:
    void readChildren(yajl_val children, yajl_val speeches, int place, bool isPartnersCaptain);
};

// Enemies that come together; an enemy has one other form at most.
struct EnemyGroup {
    std::vector<CharacterRecord> characters;
    std::vector<CharacterRecord> subStatuses;

    void read(yajl_val enemies);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.characters, self.subStatuses);
    }
};

// The server sends the group as a bare list.
bool readValue(EnemyGroup& group, yajl_val list);

struct Wave : EnemyGroup {
    int number = 0;
    bool isBoss = false;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.number, "wave");
        field(self.isBoss, "is_boss");
        EnemyGroup::fields(self, field);
    }
};

}  // namespace Quest
