#pragma once

#include <map>

#include "data/growth/ReinforceSelectedCharacterData.h"

class RZCharacterIconSprite;

// Which skills of the base a material raises, as signs on its icon. That depends on its kind alone.
class MaterialMarks {
public:
    explicit MaterialMarks(const ReinforceSelectedCharacterData& selection)
        : m_selection(selection) {}

    void addTo(RZCharacterIconSprite& icon, const CharacterDataLite& material);

private:
    struct Uses {
        bool skill = false;
        bool potentialSkill = false;
        bool supportSkill = false;
        bool teamSkill = false;
    };
    Uses find(const CharacterDataLite& material) const;

    const ReinforceSelectedCharacterData& m_selection;
    std::map<int, Uses> m_uses;
};
