#pragma once

#include <memory>
#include <optional>

#include "data/character/CharacterDataDetail.h"

// A character as a screen shows it: as a whole, or in one of its two forms. The members of a unit
// count as forms, too.
struct ShownCharacter {
    using Record = std::shared_ptr<const CharacterDataDetail>;

    ShownCharacter(Record character, int shownForm, Record highestForm = nullptr);

    Record whole;
    int form = 0;  // 0 for the whole, else 1 or 2
    // With the form's own skills and figures, and with what the player has done for the whole.
    Record record;
    // What an owned character can become, whose skills it shows as locked ones; null for others.
    Record finalForm;

    bool isVersusWhole() const { return whole->hasVersusChildCharacters && form == 0; }
    // Whose special action he shows: some forms have one of their own.
    const CharacterDataDetail& getOwner(
        CharacterDataDetail::SpecialPotentialSkill CharacterDataDetail::*skill) const;
    // The forms follow each other, then comes the whole again.
    int getNextForm() const;
};

// Only some books have one.
std::optional<SkillInfo> getSecondSkill(const CharacterDataLite& book);
