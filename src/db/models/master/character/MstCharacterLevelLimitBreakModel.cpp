/*
 * Picks the limit break rows of a character by step and start time, and turns the type text of a
 * row into the enum of the header.
 */
#include "db/models/master/character/MstCharacterLevelLimitBreakModel.h"

#include <iterator>

#include "db/models/MasterTable.h"
#include "db/models/TextCode.h"

using Model = MstCharacterLevelLimitBreakModel;

// The texts stand in the order of the enum from TYPE_SKILL on, so the third one belongs to
// TYPE_MEMBER_SKILL, 3. A new type has to take the same place in both.
static constexpr const char* kLimitBreakTypes[] = {
    "CharacterLevelLimitBreak::Skill",
    "CharacterLevelLimitBreak::LeaderSkill",
    "CharacterLevelLimitBreak::MemberSkill",
    "CharacterLevelLimitBreak::PiratesActiveSkill",
    "CharacterLevelLimitBreak::PiratesPassiveSkill",
    "CharacterLevelLimitBreak::PiratesAbility",
    "CharacterLevelLimitBreak::PiratesGpAbility",
    "CharacterLevelLimitBreak::PiratesSuperActiveSkill",
};

Model::TYPE Model::getCharacterLevelLimitBreakType() const {
    return codeOf(characterLevelLimitBreakType.value(), kLimitBreakTypes, TYPE_SKILL, TYPE_UNKNOWN);
}

std::vector<Model> Model::getCharacterLevelLimitBreakModels(int64_t characterId, int step,
                                                            int64_t now) {
    static MasterTable<Model, &Model::characterId> table;
    std::vector<Model> models;
    // Both bounds are inclusive: a step of 3 also takes the rows of steps 1 and 2, and with
    // ALL_STEPS the start time alone decides.
    std::ranges::copy_if(table.of(characterId), std::back_inserter(models), [&](const Model& row) {
        return row.step <= step && row.startAt.value() <= now;
    });
    return models;
}
