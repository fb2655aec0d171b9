/*
 * Derives answers from a character's fields: about its child forms, its experience within the
 * level, its proficiency and whether its skills are at their highest. Most methods only read and
 * return a neutral value such as null, -1 or 0 where something doesn't apply. setAbility changes
 * state, keeping the base class, the loaded ability and the versus forms in step.
 */
#include "data/character/CharacterDataDetail.h"

#include <algorithm>

namespace {

constexpr int kFirstSecretBook = 7002;
constexpr int kLastSecretBook = 7011;

// A maximum of 0 or less counts as reached, so a skill without levels doesn't keep
// isZurovezEraroSkillLevelMax from being true.
bool isHighestLevel(int level, int maxLevel) {
    return maxLevel <= 0 || level >= maxLevel;
}

}  // namespace

// The pointer leads into childCharacters and is valid only until that list changes.
const CharacterDataDetail* CharacterDataDetail::getChildCharacterAt(int index) const {
    return index >= 0 && index < std::ssize(childCharacters) ? &childCharacters[index] : nullptr;
}

int CharacterDataDetail::getChildCharacterIndex(int id) const {
    const auto child = std::ranges::find(childCharacters, id, &CharacterDataDetail::characterId);
    return child == childCharacters.end() ? -1 : static_cast<int>(child - childCharacters.begin());
}

bool CharacterDataDetail::hasTwinSkill() const {
    const CharacterDataDetail* const first = getChildCharacterAt(0);
    const CharacterDataDetail* const second = getChildCharacterAt(1);
    // A second child implies a first, so only the second pointer is tested. The abilities are
    // tested before their ids are compared, since either may be absent.
    return hasChildCharacters && second && first->ability && second->ability &&
           first->ability->id != second->ability->id;
}

// With child forms the first one's attribute decides, not the character's own.
int CharacterDataDetail::getCoopAttribute() const {
    return hasChildCharacters && !childCharacters.empty() ? childCharacters.front().attribute
                                                          : attribute;
}

// This and the next two methods work on running totals. With a level starting at 1000, the next at
// 1500 and 1300 gained so far, they give 300, 500 and 200. At the highest level all three are 0.
int CharacterDataDetail::getNowExpFromNowLevelStart() const {
    return level < maxLevel ? currentExperience - startExperience : 0;
}

int CharacterDataDetail::getNextExpFromNowLevelStart() const {
    return level < maxLevel ? getExperienceToNextLevel() - startExperience : 0;
}

int CharacterDataDetail::getNextExpFromNow() const {
    return level < maxLevel ? getExperienceToNextLevel() - currentExperience : 0;
}

float CharacterDataDetail::getNowExpRateFromNowLevelStart() const {
    const int whole = getNextExpFromNowLevelStart();
    // At the highest level the whole is 0, which gives a full 100 and avoids a division by 0.
    // Otherwise 300 of 500 gives 60, and totals outside the level are held between 0 and 100.
    return whole > 0 ? std::clamp(100.0f * static_cast<float>(getNowExpFromNowLevelStart()) /
                                      static_cast<float>(whole),
                                  0.0f, 100.0f)
                     : 100.0f;
}

int CharacterDataDetail::getMaxProficiency() const {
    // The extended maximum applies only while the sequence is ahead of the count; when they are
    // equal, the ordinary one does.
    return limitBreakSequence > limitBreakCount ? extensionMaxProficiency : maxProficiency;
}

int CharacterDataDetail::getFixTeamSkillId() const {
    // Numbers the books from 1, so 7002 gives 1 and 7011 gives 10. 0 means that the character
    // isn't one of them.
    return characterId >= kFirstSecretBook && characterId <= kLastSecretBook
               ? characterId - kFirstSecretBook + 1
               : 0;
}

int CharacterDataDetail::getPotentialSkillId(const SpecialPotentialSkill& skill) const {
    // A negative slot means that there is no such skill. Any other is used as an index directly,
    // so it must lie within potentialSkills.
    return skill.slot < 0 ? -1 : potentialSkills[skill.slot].id;
}

int CharacterDataDetail::getPotentialSkillLevel(const SpecialPotentialSkill& skill) const {
    // Tells two cases apart: -1 when there is no such skill, 0 when its slot isn't released yet.
    return skill.slot < 0                        ? -1
           : isPotentialSkillRelease(skill.slot) ? potentialSkills[skill.slot].level
                                                 : 0;
}

bool CharacterDataDetail::isZurovezEraroActiveSkillLevelMax() const {
    return isHighestLevel(piratesActiveSkillLevel, piratesActiveSkillMaxLevel);
}

bool CharacterDataDetail::isZurovezEraroPassiveSkillLevelMax() const {
    return isHighestLevel(piratesPassiveSkillLevel, piratesPassiveSkillMaxLevel);
}

bool CharacterDataDetail::isZurovezEraroGpAbilityLevelMax() const {
    return isHighestLevel(piratesGpAbilityLevel, piratesGpAbilityMaxLevel);
}

bool CharacterDataDetail::isZurovezEraroSkillLevelMax() const {
    return isZurovezEraroActiveSkillLevelMax() && isZurovezEraroPassiveSkillLevelMax() &&
           isZurovezEraroGpAbilityLevelMax();
}

void CharacterDataDetail::setAbility(int id, int level, int turnPlus) {
    CharacterDataLite::setAbility(id, level, turnPlus);
    // The skill is looked up only when the id differs, so a mere change of level keeps the loaded
    // object. The lookup may find nothing, hence the test that follows.
    if (!ability || ability->id != id) {
        ability = SkillInfo::ability(id);
    }
    if (ability) {
        ability->setLevel(level, turnPlus);
        ability->limitBreakTurnPlusMax = limitBreakMaxSkillInterval;
    }
    // Versus forms share level and turn bonus but keep their own ability ids. Other child
    // characters aren't touched.
    if (hasVersusChildCharacters) {
        for (CharacterDataDetail& form : childCharacters) {
            form.setAbility(form.abilityId, level, turnPlus);
        }
    }
}

// Puts a default-made skill in place of whatever each of the five held, so that code testing for
// their presence finds them all.
void CharacterDataDetail::setDummySkills() {
    leaderSkill.emplace();
    firstMemberSkill.emplace();
    secondMemberSkill.emplace();
    ability.emplace();
    changeSkill.emplace();
}
