#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "db/master/MstPiratesPassiveSkill.h"

// The passive skills of the arena, which work for certain characters of the deck.
class MstPiratesPassiveSkillModel : public masterdb2::MstPiratesPassiveSkill {
public:
    using MstPiratesPassiveSkill::MstPiratesPassiveSkill;

    static std::optional<MstPiratesPassiveSkillModel> getModel(int64_t skillId);
    // The ids of those that work for an attribute or a type of character.
    static std::vector<int64_t> getSelectAttribute(int attributeId);
    static std::vector<int64_t> getSelectCharacterType(int characterType);

    bool isTargetToAttribute(int attributeId) const;
    bool isTargetToCharacterType(int characterType) const;

private:
    bool isTarget(const char* condition, int id) const;
};
