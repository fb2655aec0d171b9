/*
 * Adds up how far a crew passes the limit of damage: a rate for its levels and the best skill
 * rates for shared attributes and shared types. One walk over the deck collects the level points,
 * the members who are counted and the owners whose skills apply. Then highest() goes through those
 * skills, and rateOf() reads what each gives for the number of members that countOf finds.
 */
#include "data/deck/Penetration.h"

#include "db/master/MstDamageLimitBreak.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstPotentialSkillEffectModel.h"
#include "db/models/master/character/MstPotentialSkillGroupModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/UtilityForJson.h"

namespace {

using Group = MstPotentialSkillGroupModel;
using Crew = std::vector<const CharacterDataDetail*>;

// Lists stand there as arrays or as texts.
template <class Number>
std::vector<Number> listOf(const ServerObject& effect, const char* name) {
    const yajl_val value = effect.member(name);
    return UtilityForJson::json2vector<Number>(
        YAJL_IS_STRING(value) ? YAJL_GET_STRING(value) : rizud::alt_json::jsonText(value));
}

// Only the first entry of the skill's effects at its present level is used; without one the rate
// is 0.
SharedRate rateOf(const PotentialSkill& skill, const char* codes, const auto& countOf) {
    using Effect = MstPotentialSkillEffectModel;
    const std::string json =
        findRows<Effect>(Effect::SkillId == skill.id && Effect::Level == skill.level)
            .first(&Effect::effectsJson, "");
    const JsonTree tree(json);
    const auto effects = arrayItems(tree);
    if (effects.empty()) {
        return {};
    }
    const ServerObject effect(effects[0]);
    // The rates are listed by number of members. With codes 1 and 2, two members of code 1, three
    // of code 2 and rates 0.1, 0.2, 0.3, the result is 0.3 for code 2.
    return getSharedRate(listOf<int>(effect, codes), listOf<double>(effect, "penetrate"), countOf);
}

// The highest of all that their skills of a group give.
SharedRate highest(const Crew& owners, int groupId, const char* codes, const auto& countOf) {
    SharedRate best;
    for (const CharacterDataDetail* member : owners) {
        for (int slot = 0; slot < std::ssize(member->potentialSkills); ++slot) {
            const PotentialSkill& skill = member->potentialSkills[slot];
            if (skill.id > 0 && skill.level > 0 && member->isPotentialSkillRelease(slot) &&
                MstPotentialSkillModel::getPotentialSkillGroupId(skill.id) == groupId) {
                const SharedRate rate = rateOf(skill, codes, countOf);
                // Skills don't add up. Of equal rates the first one found stays, and with it the
                // code that is reported.
                best = rate.rate > best.rate ? rate : best;
            }
        }
    }
    return best;
}

// Of a unit its first or chosen member stands there.
const CharacterDataDetail& inForce(const CharacterDataDetail& character) {
    // A negative childIndex means the first member. If there is none at that place, the unit
    // itself counts.
    const CharacterDataDetail* member =
        character.hasChildCharacters
            ? character.getChildCharacterAt(std::max(character.childIndex, 0))
            : nullptr;
    return member ? *member : character;
}

}  // namespace

int64_t LevelPoints::get() const {
    constexpr int64_t kSupportersShare = 5;
    constexpr int64_t kMostInAll = 500;
    // Each part is held at 0 by itself, so a captain below the usual level takes nothing from the
    // others. A captain of level 120 gives 80, four members of 110 give 40 and five supporters of
    // 105 give 25 / 5 = 5, together 125.
    return std::min(kMostInAll, std::max<int64_t>(0, m_captain) + std::max<int64_t>(0, m_members) +
                                    std::max<int64_t>(0, m_supporters / kSupportersShare));
}

Penetration getPenetration(const Deck& deck, const CharacterDataDetail* helper) {
    Crew crew;
    // Whoever leads both players counts as one of them, but his skills don't.
    Crew owners;
    LevelPoints points;
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        if (const DeckCharacter& member = deck.getCharacterData(slot)) {
            crew.push_back(member.get());
            // Left out of the owners only: his level is still added below, and his attribute and
            // types count.
            if (member != deck.getMultiBattleLeaderCharacterData()) {
                owners.push_back(member.get());
            }
            if (slot == Deck::CAPTAIN) {
                points.addCaptain(member->level);
            } else {
                points.addMember(member->level);
            }
        }
        // Supporters bring level points only; neither their skills nor their attributes and types
        // count.
        if (const DeckCharacter& supporter = deck.getSupportCharacterData(slot)) {
            points.addSupporter(supporter->level);
        }
    }
    if (helper) {
        crew.push_back(helper);
        owners.push_back(helper);
        points.addMember(helper->level);
    }
    // Makes a counter for a code out of a test for one member. The test is copied because the
    // counter outlives this call; the crew is only referred to, so a counter must not outlive the
    // function.
    const auto countBy = [&crew](const auto& isOf) {
        return [&crew, isOf](int code) {
            return static_cast<int>(std::ranges::count_if(
                crew, [&](const auto* member) { return isOf(inForce(*member), code); }));
        };
    };
    return {getLevelRate(points.get(), findRows<masterdb9::MstDamageLimitBreak>().all()),
            highest(owners, Group::POTENTIAL_SKILL_GROUP_ID_ONE_TRILLION_PENETRATE_ATTRIBUTE,
                    "trademarks", countBy([](const CharacterDataDetail& member, int code) {
                        return member.attribute == code;
                    })),
            highest(owners, Group::POTENTIAL_SKILL_GROUP_ID_ONE_TRILLION_PENETRATE_TYPE,
                    "character_types", countBy([](const CharacterDataDetail& member, int code) {
                        // Whoever has the code as both of his types still counts once.
                        return member.characterType == code || member.subCharacterType == code;
                    }))};
}
