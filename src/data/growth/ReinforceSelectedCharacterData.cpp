/*
 * Holds one base character and the stacks chosen to be spent on it, and works out from the two
 * what they would give, cost and waste. addBaseCharacter() loads three sets of character ids, and
 * the tests of whether a material suits the base lean on them, so they say no while there is no
 * base. The sums over the entries are made anew on each call, with nothing cached, so they follow
 * each change of the choice. The entries themselves keep the data they were chosen with;
 * dropUnavailable() is what compares them with the characters held now.
 */
#include "data/growth/ReinforceSelectedCharacterData.h"

#include <map>
#include <numeric>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterFilter.h"
#include "data/character/CharacterGroups.h"
#include "data/character/CharacterSale.h"
#include "data/character/HighestForm.h"
#include "data/character/LevelLimitBreak.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstExtraSkillUpCharacterModel.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "db/models/master/character/MstPotentialSkillGroupModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "framework/core/Clock.h"

using Selection = ReinforceSelectedCharacterData;
using Lite = CharacterDataLite;

namespace {

// The plus value up to which books may bring a team skill of the base before isSecretBookOverMax()
// warns. A sum of exactly 5 is still fine.
constexpr int kMostPlusOfSelected = 5;

// For whom a skill book is, or a material for the level limit break: all that it names must fit.
struct Purpose {
    enum Category { ANY, CHO_VANTRA, OTHERS } category = ANY;
    int attributes = 0;
    int types = 0;
    int rarity = 0;

    // ANY and a zero leave a condition open, so a default Purpose fits everybody. OTHERS is the
    // opposite of CHO_VANTRA: the comparison with CHO_VANTRA is then false and has to meet a false
    // from the base.
    bool fits(const Lite& base) const {
        return (category == ANY || (category == CHO_VANTRA) == base.isChoVantraCharacter()) &&
               (!attributes || CharacterFilter::matchAttribute(attributes, base)) &&
               (!types || CharacterFilter::matchType(types, true, base)) &&
               (!rarity || rarity == base.rarity);
    }
};

// By ranges of the material's kind, each with a bit more than the one before.
bool isMadeFor(const Lite& base, int kind) {
    // The ranges don't overlap, so their order doesn't matter and the first hit is the only one. A
    // step of -1 makes the bit move down instead of up. Kind 33 is the third of 31 to 38 and gives
    // the type bit 1 << 2 = 4, for CHO_VANTRA only; kind 4 is the third of 2 to 9 and gives 128 >>
    // 2 = 32, for either category.
    static constexpr struct {
        int first;
        int last;
        Purpose purpose;
        int step = 1;
    } kRanges[] = {
        {2, 9, {.types = 1 << 7}, -1},
        {24, 28, {.attributes = 1}},
        {29, 29, {.category = Purpose::CHO_VANTRA}},
        {30, 30, {.category = Purpose::OTHERS}},
        {31, 38, {.category = Purpose::CHO_VANTRA, .types = 1}},
        {39, 46, {.category = Purpose::OTHERS, .types = 1}},
        {47, 51, {.category = Purpose::CHO_VANTRA, .attributes = 1}},
        {52, 56, {.category = Purpose::OTHERS, .attributes = 1}},
        {57, 61, {.category = Purpose::CHO_VANTRA, .attributes = 1}},
        {62, 66, {.category = Purpose::OTHERS, .attributes = 1}},
        {67,
         67,
         {.category = Purpose::CHO_VANTRA, .attributes = SortFilterCondition::ALL_ATTRIBUTES}},
        {68, 68, {.category = Purpose::OTHERS, .attributes = SortFilterCondition::ALL_ATTRIBUTES}},
        {10, 10, {.rarity = 4}},
        {11, 11, {.rarity = 5}},
        {12, 12, {.rarity = 6}},
    };
    for (const auto& range : kRanges) {
        if (kind >= range.first && kind <= range.last) {
            const int place = kind - range.first;
            const auto shifted = [&](int bits) {
                return range.step > 0 ? bits << place : bits >> place;
            };
            Purpose purpose = range.purpose;
            // Both masks are shifted by the same place. That does no harm to the one a range
            // doesn't use, since a zero stays zero and so stays open. The ranges with
            // ALL_ATTRIBUTES hold a single kind, so their place is 0 and the mask is kept whole.
            purpose.attributes = shifted(purpose.attributes);
            purpose.types = shifted(purpose.types);
            return purpose.fits(base);
        }
    }
    // A kind outside the ranges suits nobody.
    return false;
}

// The attributes of the character and its members.
int attributesOf(const Lite& character) {
    // The word has four lanes of 16 bits, and the low six bits of each are attributes. They are
    // laid over each other: 0x00010004 has bit 0 in the second lane and bit 2 in the first, which
    // makes 0x5. The mask also cuts off what the shifts carry down from higher lanes.
    const int64_t word = character.attributesForFilter;
    return static_cast<int>((word | word >> 16 | word >> 32 | word >> 48) & 0x3F);
}

std::set<int64_t> asSet(const std::vector<int64_t>& ids) {
    return {ids.begin(), ids.end()};
}

int stoneGroupOf(const Lite& stone) {
    using Group = MstPotentialSkillGroupModel;
    // A stone without a row gives -1. Callers must sort that out before canStillRaise(), where a
    // negative group has a meaning of its own.
    return findRows<Group>(Group::StoneId == stone.characterId).first(&Group::uniqueId, -1);
}

}  // namespace

// ---- the choice ----

void Selection::addBaseCharacter(Character base, Character finalForm) {
    m_base = std::move(base);
    m_finalForm = std::move(finalForm);
    // The sets belong to the former base. They are emptied before the check for null, so that
    // taking the base away leaves no ids behind that would still match materials.
    m_supportIds.clear();
    m_potentialIds.clear();
    m_skillUpIds.clear();
    if (!m_base) {
        return;
    }
    // The new base may have been chosen as a material before, and nobody can be spent on himself.
    // The other entries stay.
    unSelectCharacter(*m_base);
    if (m_finalForm) {
        // With the skills that he has still to learn, which materials can raise.
        auto whole = std::make_shared<CharacterDataDetail>(*m_base);
        // The conversion changes the character it is given. It therefore works on a copy, because
        // the object that was passed in is shared and const.
        convertCharacter1120(*whole, *m_finalForm);
        m_base = std::move(whole);
    }
    if (const auto row = MstCharacterModel::createModel(m_base->characterId)) {
        m_supportIds = asSet(row->getSupportIds());
        m_potentialIds = asSet(row->getPotentialIds());
    }
    using SkillUp = MstExtraSkillUpCharacterModel;
    for (const auto& row : findRows<SkillUp>(SkillUp::AbilityId == m_base->abilityId).all()) {
        m_skillUpIds.insert(row.characterId);
    }
}

// Compares ids and not pointers, because with a final form m_base is a copy of the object that was
// passed in.
bool Selection::isBaseCharacter(const Lite& character) const {
    return m_base && m_base->userCharacterId == character.userCharacterId;
}

bool Selection::addCharacter(const Character& material, int units) {
    const auto isSame = [&material](const Entry& entry) {
        return isSameEntry(*entry.material, *material);
    };
    // The test for null has to stay first: both isBaseCharacter() and isSame follow the pointer.
    // Refusing fewer than one unit keeps each entry at one or more, which getMaterials() and
    // getMaterialIds() need when they use the number as a count of copies.
    if (!material || isBaseCharacter(*material) || std::ranges::any_of(m_entries, isSame) ||
        m_entries.size() >= materialLimit || units < 1) {
        return false;
    }
    m_entries.push_back({material, units});
    return true;
}

void Selection::unSelectCharacter(const Lite& material) {
    std::erase_if(m_entries, [&material](const Entry& entry) {
        return isSameEntry(*entry.material, material);
    });
}

void Selection::dropUnavailable() {
    std::map<uint64_t, int> left;
    // Entries can share a userCharacterId, so what is held is looked up once for each id and then
    // used up in the order of the choice. With 5 held and two entries of 3 units, the first leaves
    // 2 and stays, while the second would leave -1 and goes. The map is captured by reference, as
    // the algorithm may copy the predicate.
    std::erase_if(m_entries, [&left](const Entry& entry) {
        const uint64_t id = entry.material->userCharacterId;
        const auto [found, isNew] = left.try_emplace(id, 0);
        if (isNew) {
            const auto now = CharacterDataFactory::createHoldLiteCharacter(id);
            // Somebody who is gone or can't be spent counts as none held, so his entry falls below
            // zero and is dropped.
            found->second = now && isExpendable(*now) ? now->quantity : 0;
        }
        found->second -= entry.units;
        return found->second < 0;
    });
}

std::vector<Selection::Character> Selection::getMaterials() const {
    std::vector<Character> materials;
    for (const auto& [material, units] : m_entries) {
        materials.insert(materials.end(), units, material);
    }
    return materials;
}

// Has the same order and length as getMaterials(): a stack of 3 units gives its id three times.
std::vector<uint64_t> Selection::getMaterialIds() const {
    std::vector<uint64_t> ids;
    for (const auto& [material, units] : m_entries) {
        ids.insert(ids.end(), units, material->userCharacterId);
    }
    return ids;
}

// ---- what it gives and costs ----

bool Selection::sharesAttribute(const Lite& material) const {
    // One attribute in common is enough, be it of the character or of a member. Without a base
    // nothing is shared, and the sums below come out without their bonus.
    return m_base && (attributesOf(*m_base) & attributesOf(material)) != 0;
}

int64_t Selection::getAllMaterialsExp() const {
    int64_t sum = 0;
    for (const auto& [material, units] : m_entries) {
        const int64_t experience = material->reinforceExperience;
        // A shared attribute gives half as much again. It is rounded down for one unit and
        // multiplied after that: with 101 a unit is worth 151, so three units give 453 and not
        // 454. Changing the order of the operations changes the sum.
        sum += units * (sharesAttribute(*material) ? experience * 3 / 2 : experience);
    }
    return sum;
}

int64_t Selection::getLimitExpAfterReinforce() const {
    if (!m_base) {
        return 0;
    }
    const int compositions = getAllMaterialsLevelLimitBreakCount();
    // The usual limit holds if the base can't break it, hasn't got the feature enabled, or if
    // nothing chosen counts towards it.
    if (!canApplyLevelLimitBreak(*m_base) || !m_base->levelLimitBreakEnabled || !compositions) {
        return m_base->limitExp;
    }
    // The step follows from the compositions made so far together with the chosen ones: 3 done and
    // 2 chosen ask for the step of 5. The current time goes into the lookup, so the answer may
    // change while the choice stays the same.
    const auto reached = MstLevelLimitBreakModel::getLevelLimitBreakModelFromCount(
        m_base->levelLimitBreakCompositionCount + compositions, Clock::wallSeconds());
    const auto limits =
        MstCharacterModel::createLevelLimitBreakLimitExpMap(m_base->levelLimitBreakLimitExpsJson);
    const auto limit = reached ? limits.find(reached->step) : limits.end();
    // Without a reached step, or without an entry for it in the map, the limit stays as it is. The
    // maximum sees to it that a break never lowers the limit.
    return limit == limits.end() ? m_base->limitExp : std::max(m_base->limitExp, limit->second);
}

// What would be lost beyond the limit, where the limit already includes the breaks from the same
// materials. With 900 gained, 300 owned and a limit of 1000 it is 200; with room left it is 0.
int64_t Selection::getOverExp() const {
    return m_base ? std::max<int64_t>(getAllMaterialsExp() + m_base->currentExperience -
                                          getLimitExpAfterReinforce(),
                                      0)
                  : 0;
}

int Selection::getAllMaterialsZurovezEraroPoint() const {
    int sum = 0;
    for (const auto& [material, units] : m_entries) {
        const int points = material->zurovezEraroPoint;
        // Rounded down for one unit as in getAllMaterialsExp(): 7 points become 105 / 10 = 10, and
        // three units give 30.
        sum += units * (sharesAttribute(*material) ? points * 15 / 10 : points);
    }
    return sum;
}

// The limit is for the three skills together, so the points already in them are added up before it
// is taken off. With 50 new points, 20, 10 and 10 in the skills and a limit of 80, 10 are too
// many.
int Selection::getOverZurovezEraroPoint() const {
    return m_base
               ? std::max(
                     getAllMaterialsZurovezEraroPoint() + m_base->zurovezEraroPointForActiveSkill +
                         m_base->zurovezEraroPointForPassiveSkill +
                         m_base->zurovezEraroPointForGpAbility - m_base->piratesSkillLimitPoint,
                     0)
               : 0;
}

int Selection::getAllMaterialsLevelLimitBreakCount() const {
    int count = 0;
    for (const auto& [material, units] : m_entries) {
        count += isSameLevelLimitBreakToBaseCharacter(*material) ? units : 0;
    }
    return count;
}

PlusValues Selection::getAllMaterialsPlus() const {
    PlusValues sum;
    for (const auto& [material, units] : m_entries) {
        // A negative plus value counts as none, so that it can't eat up what other materials
        // bring.
        sum.stamina += units * std::max(material->healthPlus, 0);
        sum.attack += units * std::max(material->attackDamagePlus, 0);
        sum.healing += units * std::max(material->restorationPlus, 0);
    }
    return sum;
}

// Goes by m_potentialIds alone; the group of a stone plays no part here, unlike in
// isSamePotentialSkillToBaseCharacter().
int Selection::getPotentialPoints() const {
    int points = 0;
    for (const auto& [material, units] : m_entries) {
        points += m_potentialIds.contains(material->characterId) ? units : 0;
    }
    return points;
}

// The price of the base is due for each unit, not for each entry: at 500, entries of 3 and 1 units
// cost 2000. The cost for the plus values of the materials comes on top.
int64_t Selection::getNeedCrellin() const {
    if (!m_base) {
        return 0;
    }
    int64_t units = 0;
    for (const Entry& entry : m_entries) {
        units += entry.units;
    }
    return m_base->reinforceBasePrice * units + getPlusCost(*m_base, getAllMaterialsPlus());
}

// ---- what a character would do for the base ----

bool Selection::isSameCharacterToBaseCharacter(const Lite& material) const {
    return m_base && CharacterGroups::isIdentical(*m_base, material);
}

bool Selection::isSameSkillToBaseCharacter(const Lite& material) const {
    // The test for a positive id keeps a base without a skill from matching materials whose id is
    // 0 as well. It also bars the books, which would have nothing to raise.
    return m_base && m_base->abilityId > 0 &&
           (material.abilityId == m_base->abilityId || material.isAllRoundSkillBook() ||
            (material.isSkillBook() && isMadeFor(*m_base, material.getCharacterDataType())) ||
            m_skillUpIds.contains(material.characterId));
}

bool Selection::isSameSupportSkillToBaseCharacter(const Lite& material) const {
    return m_base && (material.isSupportMaterial() || isSameEvolutionRootToBaseCharacter(material));
}

bool Selection::isSameEvolutionRootToBaseCharacter(const Lite& material) const {
    // Needs no test for a base, since the set is empty without one. The same set decides about
    // support skills and about the level limit break.
    return material.isNormalCharacter() && m_supportIds.contains(material.characterId);
}

bool Selection::isSameLevelLimitBreakToBaseCharacter(const Lite& material) const {
    return m_base && ((material.isLevelLimitBreakMaterial() &&
                       isMadeFor(*m_base, material.getCharacterDataType())) ||
                      isSameEvolutionRootToBaseCharacter(material));
}

// Says whether the material suits a skill of the base, not whether there is still a level to gain;
// canStillRaise() looks at that. Stones go by their group, normal characters by their id.
bool Selection::isSamePotentialSkillToBaseCharacter(const Lite& material) const {
    using Group = MstPotentialSkillGroupModel;
    if (!m_base || !m_base->hasPotentialSkillAll()) {
        return false;
    }
    if (!material.isLimitBreakStone()) {
        return material.isNormalCharacter() && m_potentialIds.contains(material.characterId);
    }
    const int group = stoneGroupOf(material);
    const auto has = [this](int wanted) {
        return hasPotentialGroupId(*m_base, wanted) ||
               (m_finalForm && hasPotentialGroupId(*m_finalForm, wanted));
    };
    const bool isHalf = group == Group::POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION ||
                        group == Group::POTENTIAL_SKILL_GROUP_ID_LASTTAP;
    // The combined skill takes a stone of either half, so such a stone fits if the base or its
    // final form has the half itself or the combination. The reverse doesn't hold: a stone of the
    // combined group needs exactly that group.
    return group >= 0 &&
           (has(group) ||
            (isHalf && has(Group::POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION_AND_LASTTAP)));
}

// ---- warnings ----

bool Selection::isRarityOverForAll() const {
    return any([](const Lite& material) { return material.rarity > 2; });
}

bool Selection::hasPlusCharacter() const {
    return any([](const Lite& material) { return material.getTotalPlus() > 0; });
}

bool Selection::hasSameSkillToBaseCharacter() const {
    return any([this](const Lite& material) { return isSameSkillToBaseCharacter(material); });
}

bool Selection::hasSameSupportSkillToBaseCharacter() const {
    return any(
        [this](const Lite& material) { return isSameSupportSkillToBaseCharacter(material); });
}

// A negative group stands for all.
bool Selection::canStillRaise(int stoneGroup) const {
    using Group = MstPotentialSkillGroupModel;
    for (int slot = 0; slot < std::ssize(m_base->potentialSkills); ++slot) {
        const PotentialSkill& own = m_base->potentialSkills[slot];
        // A slot with a negative id borrows the id from the same slot of the final form, whose
        // list must therefore be at least as long. The level is still the base's own. Callers make
        // sure that there is a base.
        const int id = own.id < 0 && m_finalForm ? m_finalForm->potentialSkills[slot].id : own.id;
        const int group = MstPotentialSkillModel::getPotentialSkillGroupId(id);
        const bool isOfGroup =
            stoneGroup < 0 || group == stoneGroup ||
            (group == Group::POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION_AND_LASTTAP &&
             (stoneGroup == Group::POTENTIAL_SKILL_GROUP_ID_LASTTAP ||
              stoneGroup == Group::POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION));
        if (isOfGroup && own.level < MstPotentialSkillModel::getPotentialSkillMaxLevel(id)) {
            return true;
        }
    }
    return false;
}

bool Selection::hasSamePotentialSkillToBaseCharacter() const {
    return m_base && any([this](const Lite& material) {
               if (material.isLimitBreakStone()) {
                   const int group = stoneGroupOf(material);
                   // A stone without a group is turned away here, because canStillRaise() would
                   // take its -1 for all groups and warn about any unfinished skill.
                   return group >= 0 && canStillRaise(group);
               }
               return m_potentialIds.contains(material.characterId) && canStillRaise(-1);
           });
}

bool Selection::hasSecretBook() const {
    return any([](const Lite& material) { return material.isSecretBook(); });
}

bool Selection::hasGotTeamSkillCharacter() const {
    return any([](const Lite& material) { return !material.getActiveOptionSkills().empty(); });
}

bool Selection::isGetTeamSkill() const {
    return any([this](const Lite& material) {
        return material.isSecretBook() || isSameCharacterToBaseCharacter(material);
    });
}

bool Selection::hasReinforcedCharacter() const {
    return any([](const Lite& material) {
        // The two kinds made as materials are left out: only others that have been reinforced
        // themselves are worth a warning.
        return material.characterType != CHARACTER_TYPE_REINFORCE &&
               material.characterType != CHARACTER_TYPE_EVOLUTION && material.reinforceCount > 0;
    });
}

bool Selection::hasLimitBrokeCharacter() const {
    return any([](const Lite& material) { return material.limitBreakSequence > 0; });
}

bool Selection::isSecretBookOverMax() const {
    std::map<int, int> books;
    for (const auto& [material, units] : m_entries) {
        // Units with the same team skill add up over entries. If a skill of the base has plus 3,
        // two units make 5 and pass, three make 6 and warn. Ids that aren't positive are passed
        // over below, so empty places in the base don't match.
        books[material->getFixTeamSkillId()] += units;
    }
    return m_base && std::ranges::any_of(m_base->optionSkills, [&books](const TeamSkill& skill) {
               const auto found = books.find(skill.id);
               return skill.id > 0 && found != books.end() &&
                      skill.plus + found->second > kMostPlusOfSelected;
           });
}

// Joins the tests of the warnings above for a single character. A changed threshold, such as the
// rarity above 2, has to be changed in isRarityOverForAll() too.
bool Selection::hasRealityConditions(const Lite& material) {
    return material.isSecretBook() || material.rarity > 2 || material.getTotalPlus() > 0 ||
           !material.getActiveOptionSkills().empty() || material.limitBreakSequence > 0;
}

// ---- the base ----

bool Selection::hasBaseSupportSkill() const {
    // A locked support skill counts if the final form shows that there is one.
    return m_base && (m_base->hasSupportSkill() || (m_base->lockedSupportSkill && m_finalForm &&
                                                    m_finalForm->hasSupportSkill()));
}

bool Selection::hasBaseOptionSkill() const {
    return (m_base && m_base->getMaxOptionSkillCount() > 0) ||
           (m_finalForm && m_finalForm->getMaxOptionSkillCount() > 0);
}

bool Selection::hasGrowthPossibility() const {
    if (!m_base) {
        return false;
    }
    const CharacterDataDetail& base = *m_base;
    const int mostPlus = UserDataManager::getInstance().createUserData().getMaxPlusValue();
    const bool hasArenaRoom =
        (base.piratesActiveSkillId > 0 && !base.isZurovezEraroActiveSkillLevelMax()) ||
        (base.piratesPassiveSkillId > 0 && !base.isZurovezEraroPassiveSkillLevelMax()) ||
        (base.piratesGpAbilityId > 0 && !base.isZurovezEraroGpAbilityLevelMax());
    const bool breaksLimit = getAllMaterialsLevelLimitBreakCount() > 0;
    // One reason is enough. A level below the highest counts by itself, without a look at the
    // materials; the other reasons need both room in the base and something chosen that fills it.
    // An empty list of support skills is asked about first, because it stands for a skill not yet
    // received and not for one at its highest.
    return base.level < base.maxLevel || (base.getTotalPlus() != mostPlus && hasPlusCharacter()) ||
           (!isAbilityMaxLevel(base) && hasSameSkillToBaseCharacter()) ||
           (base.getMaxOptionSkillCount() != 0 && isGetTeamSkill()) ||
           (base.hasPotentialSkillAll() && hasSamePotentialSkillToBaseCharacter()) ||
           (hasBaseSupportSkill() &&
            (base.supportSkills.empty() || !isSupportSkillsLevelMax(base)) &&
            hasSameSupportSkillToBaseCharacter()) ||
           (hasArenaRoom && getAllMaterialsZurovezEraroPoint() > 0) ||
           (breaksLimit && canGrowthLevelLimitBreak(base)) ||
           (breaksLimit && !base.isMaxLuck() &&
            (base.isChoVantraCharacter() || base.isGashaLimitedCharacter()));
}

bool Selection::isValidBaseCharacter(const Lite& character, const Lite* finalForm) {
    // The exceptional group is ruled out before its room for growth is looked at. Everything after
    // this asks only for room, whatever the player has chosen or owns.
    if (character.belongsToExceptionalGroup()) {
        return false;
    }
    const int mostPlus = UserDataManager::getInstance().createUserData().getMaxPlusValue();
    return character.getMaxOptionSkillCount() != 0 || character.level < character.maxLevel ||
           !isAbilityMaxLevel(character) || character.getTotalPlus() < mostPlus ||
           potentialSkillLvUpEnable(character, finalForm) ||
           supportSkillLvUpEnable(character, finalForm);
}
