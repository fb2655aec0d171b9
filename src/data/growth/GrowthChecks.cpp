/*
 * Collects what a player should be asked or told about a planned power-up or evolution, and works
 * out how potential skill points may be given out. Both check functions pair each check with its
 * condition, and whatHolds keeps those that hold in the order written, so an empty list means that
 * there is nothing to say. What concerns the player comes in as a GrowingPlayer, which self()
 * fills from the user's data and the stored crews. getPotentialLevels serves the power-up checks
 * and gives the levels on which canDecide judges a choice.
 */
#include "data/growth/GrowthChecks.h"

#include <numeric>

#include "data/character/LevelLimitBreak.h"
#include "data/deck/StoredCrews.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstEvolutionModel.h"

using Selection = ReinforceSelectedCharacterData;

namespace {

// Needs a base, which getPowerUpChecks makes sure of first. The final form may be missing and is
// then passed on as null.
bool isFullyGrown(const Selection& selection, int highestPlus) {
    const CharacterDataDetail& base = *selection.getBaseCharacter();
    const CharacterDataDetail* const finalForm = selection.getFinalForm().get();
    return base.level >= base.maxLevel && isAbilityMaxLevel(base) &&
           base.getTotalPlus() >= highestPlus && !potentialSkillLvUpEnable(base, finalForm) &&
           !supportSkillLvUpEnable(base, finalForm) && base.isZurovezEraroSkillLevelMax();
}

// Limit breaks are not part of isFullyGrown, so this keeps a grown base from being reported when
// the materials still bring him a limit break or a team skill.
bool isOfUseToGrown(const Selection& selection) {
    return (canGrowthLevelLimitBreak(*selection.getBaseCharacter()) &&
            selection.getAllMaterialsLevelLimitBreakCount() > 0) ||
           selection.isGetTeamSkill();
}

// All conditions are worked out before the call, whatever the others say, so each must be possible
// to ask on its own. Callers name the type because it can't be deduced from nested braces.
template <class Check>
std::vector<Check> whatHolds(std::initializer_list<std::pair<Check, bool>> checks) {
    std::vector<Check> held;
    for (const auto& [check, holds] : checks) {
        if (holds) {
            held.push_back(check);
        }
    }
    return held;
}

}  // namespace

GrowingPlayer GrowingPlayer::self() {
    // Coins and the highest plus are fixed at this moment, while the stored crews are asked anew
    // at each call of the function.
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    return {user.getCoin(), user.getMaxPlusValue(), [](const std::vector<uint64_t>& ids) {
                return StoredCrews::getInstance().holdAnyOf(ids);
            }};
}

std::vector<PowerUpCheck> getPowerUpChecks(const ReinforceContext& context,
                                           const GrowingPlayer& player) {
    using enum PowerUpCheck;
    const Selection& selection = context.selection;
    // Has to come first, as the checks below use the base without asking again.
    if (!selection.getBaseCharacter() || selection.getEntries().empty()) {
        return {};
    }
    // Used twice below with opposite sense, so FullyGrown and NoGrowth can't both be reported.
    const bool isGrown = isFullyGrown(selection, player.highestPlus);
    const bool hasSlots = selection.getBaseCharacter()->getMaxOptionSkillCount() > 0;
    // Several checks can hold for one reason: a material with plus values gives both Precious and
    // Plus. Having exactly the coins needed raises no Coins check.
    return whatHolds<PowerUpCheck>({
        {PotentialLevels, getPotentialLevels(selection).isNeeded()},
        {StoredCrew, player.isInStoredCrew(selection.getMaterialIds())},
        {Coins, player.coins < selection.getNeedCrellin()},
        {FullyGrown, isGrown && !isOfUseToGrown(selection)},
        {BookWithoutSlot, selection.hasSecretBook() && !hasSlots},
        {Precious, selection.isRarityOverForAll() || selection.hasPlusCharacter() ||
                       selection.hasGotTeamSkillCharacter() || selection.hasLimitBrokeCharacter()},
        {Plus, selection.hasPlusCharacter()},
        {BookBeyondMost, selection.isSecretBookOverMax()},
        {Reinforced, selection.hasReinforcedCharacter()},
        {ArenaPointsBeyondMost, selection.getOverZurovezEraroPoint() > 0},
        {NoGrowth, !isGrown && !selection.hasGrowthPossibility()},
    });
}

std::vector<EvolutionCheck> getEvolutionChecks(const EvolutionPattern& pattern, size_t patternCount,
                                               const EvolvedCrews& crews,
                                               const GrowingPlayer& player) {
    using enum EvolutionCheck;
    // Empty places have no id to look for in the stored crews.
    std::vector<uint64_t> spent;
    for (const EvolutionPattern::Material& material : pattern.materials) {
        if (material.character) {
            spent.push_back(material.character->userCharacterId);
        }
    }
    const bool isUndoing = pattern.evolutionType == MstEvolutionModel::EVOLUTION_TYPE_DEGENERATION;
    // SeveralPatterns and Undoing exclude each other: with two patterns only the first is
    // reported, even if the given one undoes an evolution.
    return whatHolds<EvolutionCheck>({
        {SeveralPatterns, patternCount > 1},
        {Undoing, patternCount <= 1 && isUndoing},
        {CrewTooDear, crews.tooDear != 0},
        {WrongSupporter, crews.hasWrongSupporter},
        {TeamSkills, pattern.hasTeamSkill()},
        {Plus, pattern.hasPlus()},
        {StoredCrew, player.isInStoredCrew(spent)},
    });
}

// ---- potential skills ---------------------------------------------------------------------------

PotentialLevels getPotentialLevels(const Selection& selection) {
    PotentialLevels result;
    const auto& base = selection.getBaseCharacter();
    // Without a final form the base's own skills are used. Both may be null here, so nothing is
    // read from form before the check of base.
    const auto& form = selection.getFinalForm() ? selection.getFinalForm() : base;
    if (!base) {
        return result;
    }
    result.points = selection.getPotentialPoints();
    for (int slot = 0; slot < std::ssize(form->potentialSkills); ++slot) {
        const int id = form->potentialSkills[slot].id;
        // Slots without a skill are left out, so an index in result.skills isn't a slot number.
        if (id <= 0) {
            continue;
        }
        const int most = getPotentialSkillMaxLevel(id);
        int level = std::max(base->potentialSkills[slot].level, 1);
        for (const auto& [material, units] : selection.getEntries()) {
            const int own = material->potentialSkills[slot].level;
            // A skill counts from level 1, so a material hands on only what lies above it, once
            // per unit, and only to its own evolutionary root. With a base at 2 and two units at
            // 3, the level is 2 + 2 * 2 = 6, which a most of 5 cuts to 5.
            if (own > 1 && selection.isSameEvolutionRootToBaseCharacter(*material)) {
                level += (own - 1) * units;
            }
        }
        result.skills.push_back(
            {id, std::min(level, most), most, base->isPotentialSkillRelease(slot)});
    }
    return result;
}

bool PotentialLevels::isNeeded() const {
    // Points alone don't suffice: when all skills are at their most, there is nothing to decide.
    return points > 0 &&
           std::ranges::any_of(skills, [](const Skill& skill) { return skill.level < skill.most; });
}

bool PotentialLevels::canDecide(const std::vector<int>& levels) const {
    int given = 0;
    bool areFull = true;
    // The levels must match skills in number and order. At least one point must be given and no
    // more than there are, and points may be left only when all skills are full. With skills at 3
    // and 4 of 5 and 5 points, 5 and 5 is accepted with 2 points left, but 4 and 5 is not.
    for (size_t i = 0; i < skills.size(); ++i) {
        given += levels[i] - skills[i].level;
        areFull = areFull && levels[i] >= skills[i].most;
    }
    return given > 0 && given <= points && (given == points || areFull);
}
