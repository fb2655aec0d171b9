/*
 * Groups a player's characters by evolutionary lineage and proposes, for each lineage with someone
 * left to raise, one base and the relatives to spend on it. The category decides who may be a base
 * and, in part, who may be spent. findAutoReinforceGroups collects the members of each lineage; a
 * Finder made once per call then picks the member with the smallest worth as base, and after that
 * the least valuable materials, as many as the base can use. Lineages without a base or without
 * materials drop out. The characters themselves stay as they are: the result only points to them.
 */
#include "data/growth/AutoReinforceRules.h"

#include <map>
#include <tuple>

#include "data/character/CharacterGrowth.h"
#include "data/character/EvolutionaryLineageTable.h"
#include "data/character/HomeCharacters.h"
#include "data/character/LevelLimitBreak.h"
#include "data/deck/StoredCrews.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "framework/core/Clock.h"

namespace {

using Lite = CharacterDataLite;

// The character's own level is not asked for, so one whose skills are full counts as grown even
// below the highest level.
bool isFullyGrown(const Lite& character) {
    return isAbilityMaxLevel(character) && !canGrowthLevelLimitBreak(character) &&
           isPotentialSkillsLevelMax(character) && isSupportSkillsLevelMax(character);
}

int totalPotentialLevel(const Lite& character) {
    // Locked slots count as zero. Sums above the cap are equal in worth(): 15 and 18 both give 15,
    // and the next key decides.
    constexpr int kMost = 15;
    int sum = 0;
    for (int slot = 0; slot < std::ssize(character.potentialSkills); ++slot) {
        sum += character.isPotentialSkillRelease(slot) ? character.potentialSkills[slot].level : 0;
    }
    return std::min(sum, kMost);
}

// The smallest one is best worth raising: who has got most already.
auto worth(const Lite& character) {
    // Tuples compare from left to right, so a later key matters only when all before it are equal.
    // Numbers are negated to put the higher first: reinforce counts 2 and 0 become -2 and 0, and
    // the 2 wins whatever follows. The flags are inverted for the same reason, as false sorts
    // before true. The unique id at the end settles every tie.
    const int support = character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
    return std::tuple(-character.reinforceCount, -character.levelLimitBreakStep,
                      -totalPotentialLevel(character), -character.abilityLevel, -support,
                      -character.rarity, !character.isRarityPlus, !character.isSpecialCategory,
                      -character.level, character.getLastGotTimestamp(), character.userCharacterId);
}

// Each material raises all skills of the base by one.
size_t countNeeded(const Lite& base) {
    // The needs overlap instead of adding up: with 7 ability levels and 9 potential levels
    // missing, 9 materials are enough, not 16.
    int needed = isAbilityMaxLevel(base) ? 0 : base.abilityMaxLevel - base.abilityLevel;
    if (canGrowthLevelLimitBreak(base)) {
        // Without a row for the present time, limit breaks add nothing to the need.
        if (const auto highest =
                MstLevelLimitBreakModel::getMaxLevelLimitBreakModel(Clock::wallSeconds())) {
            needed =
                std::max(needed, highest->compositionCount - base.levelLimitBreakCompositionCount);
        }
    }
    needed = std::max(needed, getMissingPotentialSkillLevels(base));
    return std::max(needed, getMissingSupportSkillLevels(base));
}

class Finder {
public:
    explicit Finder(AUTO_REINFORCE_CATEGORY category)
        : m_category(category), m_atHome(getHomeCharacterIds()) {}

    // Null when the lineage can't grow.
    std::shared_ptr<const Lite> findBase(const LiteCharacterList& lineage) const {
        std::shared_ptr<const Lite> best;
        for (const auto& character : lineage) {
            if (!canBeBase(*character)) {
                continue;
            }
            // One such member ends the search for the whole lineage, even when a good base was
            // found before. The check comes after canBeBase, so a member outside the category or
            // too low in rarity doesn't block the others.
            if (!character->isNormalCharacter() || isFullyGrown(*character)) {
                return nullptr;
            }
            if (!best || worth(*character) < worth(*best)) {
                best = character;
            }
        }
        return best;
    }

    LiteCharacterList findMaterials(const LiteCharacterList& lineage, const Lite& base) const {
        LiteCharacterList materials;
        // Materials needn't pass canBeBase, so relatives below the lowest rarity for a base may be
        // spent.
        std::ranges::copy_if(lineage, std::back_inserter(materials), [&](const auto& character) {
            return character->userCharacterId != base.userCharacterId && canBeSpent(*character);
        });
        // The order must be set before the cut below, so that the rarer and the more recent ones
        // are those left over.
        std::ranges::sort(materials, {}, [](const auto& material) {
            return std::tuple(material->rarity, material->getLastGotTimestamp(),
                              material->userCharacterId);
        });
        // At least one is asked for even when countNeeded gives 0, and at most MATERIALS_MAX. A
        // need of 20 with 5 relatives at hand becomes 12 and then 5, so the resize only ever
        // shortens the list.
        const size_t needed =
            std::clamp<size_t>(countNeeded(base), 1, AutoReinforceGroup::MATERIALS_MAX);
        materials.resize(std::min(materials.size(), needed));
        return materials;
    }

private:
    bool canBeBase(const Lite& character) const {
        // The limit on rarity doesn't apply to CATEGORY_ONLY_CHOVANTRA, where the flag alone
        // decides.
        constexpr int kLowestRarity = 4;
        return m_category == CATEGORY_ONLY_CHOVANTRA
                   ? character.isChoVantraCategory
                   : character.rarity >= kLowestRarity &&
                         !(m_category == CATEGORY_EXCLUDE_CHOVANTRA &&
                           character.isChoVantraCategory);
    }

    // Nobody whom the player may care for.
    bool canBeSpent(const Lite& character) const {
        return !(m_category == CATEGORY_EXCLUDE_CHOVANTRA && character.isChoVantraCategory) &&
               !character.isFavorite() && character.reinforceCount <= 0 &&
               !character.isRarityPlus && !character.isSpecialCategory && !character.isInDeck() &&
               !m_atHome.contains(character.userCharacterId) && character.effectPencilStep <= 0 &&
               !StoredCrews::getInstance().holdAnyOf({character.userCharacterId});
    }

    const AUTO_REINFORCE_CATEGORY m_category;
    const std::set<uint64_t> m_atHome;
};

}  // namespace

std::vector<AutoReinforceGroup> findAutoReinforceGroups(AUTO_REINFORCE_CATEGORY category,
                                                        const LiteCharacterList& characters) {
    auto& table = EvolutionaryLineageTable::getInstance();
    std::map<int, LiteCharacterList> lineages;
    for (const auto& character : characters) {
        lineages[table.getEvolutionaryLineage(character->characterId)].push_back(character);
    }
    const Finder finder(category);
    std::vector<AutoReinforceGroup> groups;
    for (const auto& [lineage, members] : lineages) {
        // A lone member has nobody to be spent on him, so the search is skipped. A null base
        // likewise leads to empty materials and no group, which is why base is never null in a
        // result.
        const auto base = members.size() < 2 ? nullptr : finder.findBase(members);
        LiteCharacterList materials =
            base ? finder.findMaterials(members, *base) : LiteCharacterList();
        if (!materials.empty()) {
            groups.push_back({lineage, base, std::move(materials)});
        }
    }
    // Sizes are negated so that 12 materials come before 3; among equals the base obtained earlier
    // leads. What is still equal keeps the map's order, by rising lineage.
    std::ranges::stable_sort(groups, {}, [](const AutoReinforceGroup& group) {
        return std::pair(-std::ssize(group.materials), group.base->getLastGotTimestamp());
    });
    return groups;
}
