/*
 * Sorts the front part of a character list by how useful each entry is as material. usesOf turns
 * the kind of power-up into a scoring function, and putMaterialsFirst scores, sorts and writes
 * back. Some of these functions keep a reference to the selection, so they mustn't outlive it. An
 * empty function means that nothing can be ranked: the list stays as it was and the result is 0.
 */
#include "ui/character/MaterialOrder.h"

#include "db/models/Rows.h"
#include "db/user/UserCharacter.h"

namespace {

using Lite = CharacterDataLite;
using Selection = ReinforceSelectedCharacterData;

// The kinds of characters that give a lot of experience.
std::set<int> experiencedCharacters() {
    using korveldb::UserCharacter;
    constexpr int kMuch = 1'000'000;
    const auto ids = findRows<UserCharacter>(UserCharacter::ReinforceExperience >= kMuch)
                         .all(&UserCharacter::characterId);
    return {ids.begin(), ids.end()};
}

// How well each character serves; 0 for not at all.
std::function<int(const Lite&)> usesOf(REINFORCE_KIND kind, const Selection& selection) {
    const auto ask = [&selection](bool (Selection::*test)(const Lite&) const) {
        return [&selection, test](const Lite& character) -> int {
            return (selection.*test)(character);
        };
    };
    switch (kind) {
    case REINFORCE_LEVEL:
        // The query runs once, when the function is made, and its result lives in the function; it
        // isn't repeated for each character.
        return [experienced = experiencedCharacters()](const Lite& character) {
            // Each test adds one, so scores go from 0 to 3 and a character that passes several
            // comes before one that passes a single test.
            return character.isExpItem() + (character.characterType == CHARACTER_TYPE_REINFORCE) +
                   experienced.contains(character.characterId);
        };
    case REINFORCE_TEAM_SKILL:
        if (!selection.hasBaseOptionSkill()) {
            return {};
        }
        return [&selection](const Lite& character) {
            return selection.isSameCharacterToBaseCharacter(character) || character.isSecretBook();
        };
    case REINFORCE_SUPPORT_SKILL:
        return selection.hasBaseSupportSkill() ? ask(&Selection::isSameSupportSkillToBaseCharacter)
                                               : std::function<int(const Lite&)>();
    case REINFORCE_POTENTIAL_SKILL: return ask(&Selection::isSamePotentialSkillToBaseCharacter);
    case REINFORCE_SKILL: return ask(&Selection::isSameSkillToBaseCharacter);
    case REINFORCE_STATUS: return [](const Lite& c) -> int { return c.isCottonCandy(); };
    case REINFORCE_ARENA_SKILL:
        return [](const Lite& c) -> int { return c.isPiratesSkillMaterial(); };
    case REINFORCE_LEVEL_LIMIT_BREAK: return ask(&Selection::isSameLevelLimitBreakToBaseCharacter);
    case REINFORCE_AUTOMATIC: break;
    }
    return {};
}

}  // namespace

size_t putMaterialsFirst(LiteCharacterList& characters, size_t shown, REINFORCE_KIND kind,
                         const Selection& selection) {
    const auto use = usesOf(kind, selection);
    if (!use) {
        return 0;
    }
    // Asking for 50 of 30 entries ranks 30.
    shown = std::min(shown, characters.size());
    // Lies below the 0 of useless characters, so the base sorts behind them and isn't counted as
    // serving.
    constexpr int kBase = -1;
    std::vector<std::pair<int, std::shared_ptr<const Lite>>> ranked;
    for (size_t i = 0; i < shown; ++i) {
        const Lite& character = *characters[i];
        ranked.emplace_back(selection.isBaseCharacter(character) ? kBase : use(character),
                            characters[i]);
    }
    const auto rank = [](const auto& entry) { return entry.first; };
    // Stable, so that equals keep their order: scores 0, 2, -1, 1, 2 become 2, 2, 1, 0, -1, and
    // the result is 3.
    std::ranges::stable_sort(ranked, std::greater(), rank);
    // ranked holds its own shared pointers, so the list can be overwritten in place. Entries from
    // shown onwards aren't touched.
    std::ranges::transform(ranked, characters.begin(), [](auto& entry) { return entry.second; });
    return std::ranges::count_if(
        ranked, [](int use) { return use > 0; }, rank);
}
