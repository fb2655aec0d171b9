#pragma once

#include <memory>
#include <set>
#include <vector>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGrowth.h"

// Who is powered up and which characters are spent on that, with all that screens ask about the
// choice: what it gives, what it costs, and what would be wasted.
class ReinforceSelectedCharacterData {
public:
    using Character = std::shared_ptr<const CharacterDataDetail>;

    static constexpr size_t USUAL_LIMIT = 10;
    // Of chosen entries; a stack is one.
    size_t materialLimit = USUAL_LIMIT;

    // ---- the choice ----
    // With its final form, whose skills the character may still get.
    void addBaseCharacter(Character base, Character finalForm = nullptr);
    const Character& getBaseCharacter() const { return m_base; }
    const Character& getFinalForm() const { return m_finalForm; }
    bool isBaseCharacter(const CharacterDataLite& character) const;

    // So many units of an entry. False for the base itself, for an entry that is chosen already,
    // and beyond the limit.
    bool addCharacter(const Character& material, int units);
    // Takes back the whole entry.
    void unSelectCharacter(const CharacterDataLite& material);
    void deleteAllMaterials() { m_entries.clear(); }
    // Takes back who can't be spent any more: gone, a favourite, in a crew or at home, or fewer
    // than before.
    void dropUnavailable();
    struct Entry {
        Character material;
        int units = 1;
    };
    const std::vector<Entry>& getEntries() const { return m_entries; }
    // One for each unit, in the order of the choice.
    std::vector<Character> getMaterials() const;
    std::vector<uint64_t> getMaterialIds() const;

    // ---- what it gives and costs ----
    int64_t getAllMaterialsExp() const;
    int64_t getLimitExpAfterReinforce() const;
    int64_t getOverExp() const;
    int getAllMaterialsZurovezEraroPoint() const;
    int getOverZurovezEraroPoint() const;
    int getAllMaterialsLevelLimitBreakCount() const;
    PlusValues getAllMaterialsPlus() const;
    // Levels of potential skills, for the player to place.
    int getPotentialPoints() const;
    int64_t getNeedCrellin() const;

    // ---- what a character would do for the base; nothing without one ----
    bool isSameCharacterToBaseCharacter(const CharacterDataLite& material) const;
    bool isSameSkillToBaseCharacter(const CharacterDataLite& material) const;
    bool isSameSupportSkillToBaseCharacter(const CharacterDataLite& material) const;
    bool isSamePotentialSkillToBaseCharacter(const CharacterDataLite& material) const;
    bool isSameLevelLimitBreakToBaseCharacter(const CharacterDataLite& material) const;
    bool isSameEvolutionRootToBaseCharacter(const CharacterDataLite& material) const;

    // ---- warnings about the chosen ones ----
    bool isRarityOverForAll() const;
    bool hasPlusCharacter() const;
    bool hasSameSkillToBaseCharacter() const;
    bool hasSameSupportSkillToBaseCharacter() const;
    // Only if a skill that they raise isn't at its highest.
    bool hasSamePotentialSkillToBaseCharacter() const;
    bool hasSecretBook() const;
    bool hasGotTeamSkillCharacter() const;
    bool isGetTeamSkill() const;
    bool hasReinforcedCharacter() const;
    bool hasLimitBrokeCharacter() const;
    bool isSecretBookOverMax() const;
    // The player would miss it.
    static bool hasRealityConditions(const CharacterDataLite& material);

    // ---- the base ----
    bool hasBaseSupportSkill() const;
    bool hasBaseOptionSkill() const;
    // Whether the materials still make it stronger.
    bool hasGrowthPossibility() const;
    // Whether anything at all does.
    static bool isValidBaseCharacter(const CharacterDataLite& character,
                                     const CharacterDataLite* finalForm = nullptr);

private:
    template <class Test>
    bool any(const Test& test) const {
        return std::ranges::any_of(m_entries,
                                   [&test](const Entry& entry) { return test(*entry.material); });
    }
    bool sharesAttribute(const CharacterDataLite& material) const;
    bool canStillRaise(int stoneGroup) const;

    Character m_base;
    Character m_finalForm;
    std::vector<Entry> m_entries;
    // The kinds of characters that raise skills of the base.
    std::set<int64_t> m_supportIds;
    std::set<int64_t> m_potentialIds;
    std::set<int64_t> m_skillUpIds;
};
