/*
 * Puts signs on a material's icon for the base character's skills that it shares. The comparisons
 * run on the first icon of a characterId and are then reused from a map, so they hold for the base
 * chosen at that time; a new base needs a new object.
 */
#include "scenes/growth/MaterialMarks.h"

#include "ui/character/RZCharacterIconSprite.h"

void MaterialMarks::addTo(RZCharacterIconSprite& icon, const CharacterDataLite& material) {
    auto found = m_uses.find(material.characterId);
    if (found == m_uses.end()) {
        found = m_uses.emplace(material.characterId, find(material)).first;
    }
    const Uses& uses = found->second;
    // Stands outside the stored Uses and is worked out per icon. The count serves as a flag:
    // non-zero means true. It picks which of two support signs shows, so both are never on.
    const bool isBesideTeamSkill =
        !material.isSupportMaterial() && m_selection.getBaseCharacter()->getMaxOptionSkillCount();
    icon.setMark(IconMark::SameSkill, uses.skill);
    icon.setMark(IconMark::PotentialSkill, uses.potentialSkill);
    icon.setMark(IconMark::SupportSkill, uses.supportSkill && !isBesideTeamSkill);
    icon.setMark(IconMark::SupportBesideTeamSkill, uses.supportSkill && isBesideTeamSkill);
    icon.setMark(IconMark::TeamSkill, uses.teamSkill);
}

MaterialMarks::Uses MaterialMarks::find(const CharacterDataLite& material) const {
    return {.skill = m_selection.isSameSkillToBaseCharacter(material),
            .potentialSkill = m_selection.isSamePotentialSkillToBaseCharacter(material),
            .supportSkill = m_selection.hasBaseSupportSkill() &&
                            m_selection.isSameSupportSkillToBaseCharacter(material),
            .teamSkill = m_selection.getBaseCharacter()->getMaxOptionSkillCount() > 0 &&
                         m_selection.isSameCharacterToBaseCharacter(material)};
}
