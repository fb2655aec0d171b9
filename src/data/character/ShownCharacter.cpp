/*
 * Picks the record that a screen shows for a character, either the whole or one form filled up
 * with values of the whole, and answers which of them owns a skill and which form comes next. The
 * constructor settles the form first and builds the record from it. A separate lookup finds the
 * second skill of a book.
 */
#include "data/character/ShownCharacter.h"

#include "data/character/VersusForms.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstExtraSkillUpCharacterModel.h"
#include "framework/core/UtilityForDateTime.h"

namespace {

// Form 0 asks for index -1 and relies on finding no child there, which gives the whole itself.
// Otherwise the new record takes over what is kept for the whole.
ShownCharacter::Record recordOf(const ShownCharacter::Record& whole, int form) {
    const int index = form - 1;
    if (!whole->getChildCharacterAt(index)) {
        return whole;
    }
    auto record = VersusForms::createForm(*whole, index);
    record->maxLevel = whole->maxLevel;
    record->supportSkills = whole->supportSkills;
    record->lockedSupportSkill = whole->lockedSupportSkill;
    // Members of a unit mostly use its special skill.
    const bool hasOwnSkill = whole->hasVersusChildCharacters || whole->hasTwinSkill() ||
                             whole->hasChangeCharacterSkillInChangeSkill();
    if (!hasOwnSkill) {
        record->abilityId = whole->abilityId;
        record->abilityLevel = whole->abilityLevel;
        record->abilityMaxLevel = whole->abilityMaxLevel;
        record->isActionSkill = whole->isActionSkill;
        record->ability = whole->ability;
    }
    return record;
}

}  // namespace

// Members are set in the order of their declaration: form needs whole, and record needs both. A
// form that doesn't exist becomes 0.
ShownCharacter::ShownCharacter(Record character, int shownForm, Record highestForm)
    : whole(std::move(character)),
      form(whole->getChildCharacterAt(shownForm - 1) ? shownForm : 0),
      record(recordOf(whole, form)),
      finalForm(std::move(highestForm)) {}

// The form's skill counts just when it has levels; an empty one falls back to the whole.
const CharacterDataDetail& ShownCharacter::getOwner(
    CharacterDataDetail::SpecialPotentialSkill CharacterDataDetail::*skill) const {
    const bool isOfForm =
        whole->hasSuperCooperationAndLastTap ||
        (skill == &CharacterDataDetail::superCooperationBoost && whole->hasVersusChildCharacters);
    return isOfForm && !(*record.*skill).levels.empty() ? *record : *whole;
}

// Forms count from 1 and children from 0, so the present form is also the index of the next child:
// with two children 0, 1, 2 lead to 1, 2, 0.
int ShownCharacter::getNextForm() const {
    return whole->getChildCharacterAt(form) ? form + 1 : 0;
}

std::optional<SkillInfo> getSecondSkill(const CharacterDataLite& book) {
    using Row = MstExtraSkillUpCharacterModel;
    if (!book.isSkillBook() ||
        !MstEvolutionModel::CanSpecialEvolution(book.getActualCharacterId(),
                                                UtilityForDateTime::getCurrentSecond())) {
        return std::nullopt;
    }
    const auto row =
        findRows<Row>(Row::CharacterId == book.characterId && Row::ShowExtraAbility == true)
            .first();
    return row ? SkillInfo::ability(static_cast<int>(row->abilityId)) : std::nullopt;
}
