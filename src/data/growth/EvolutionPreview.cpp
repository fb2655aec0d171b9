/*
 * Works out what an evolution would yield and what that means for the crews.
 * createEvolutionPreview starts from the new form in the pattern and lays over it what the base
 * has learned. getEvolvedCrews takes such a pair of old and new, adds the difference in cost to
 * each quest and arena crew with the base in it, and notes in one result which kinds of crew
 * become too dear and whether a supporter loses his use. The crews themselves are only read.
 */
#include "data/growth/EvolutionPreview.h"

#include "data/character/ArenaStatus.h"
#include "data/character/LevelLimitBreak.h"
#include "data/character/SupportTarget.h"
#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstEvolutionModel.h"

std::shared_ptr<const CharacterDataDetail> createEvolutionPreview(const CharacterDataDetail& base,
                                                                  const EvolutionPattern& pattern) {
    // A copy, since the pattern's form is shared and must stay as the master data give it.
    auto after = std::make_shared<CharacterDataDetail>(*pattern.afterCharacter);
    after->userCharacterId = base.userCharacterId;
    after->teamSkillCountLimitBreakPlus = base.teamSkillCountLimitBreakPlus;
    after->optionSkills = base.optionSkills;
    // The new form has all its slots open, however many the base had unlocked.
    after->unlockedOptionSkillCount = after->getMaxOptionSkillCount();
    after->lockedPotentialSkills = base.lockedPotentialSkills;
    after->lockedSupportSkill = base.lockedSupportSkill;
    // Levels go over slot by slot while the skills stay those of the new form. The base must have
    // at least as many slots.
    for (size_t slot = 0; slot < after->potentialSkills.size(); ++slot) {
        after->potentialSkills[slot].level = base.potentialSkills[slot].level;
    }
    // Only the first support skill takes a level over; if the base had none, it begins at 0.
    if (!after->supportSkills.empty()) {
        after->supportSkills.front().level =
            base.supportSkills.empty() ? 0 : base.supportSkills.front().level;
    }
    after->effectPencilStep = base.effectPencilStep;
    after->piratesActiveSkillLevel = base.piratesActiveSkillLevel;
    after->piratesPassiveSkillLevel = base.piratesPassiveSkillLevel;
    after->piratesGpAbilityLevel = base.piratesGpAbilityLevel;
    // An arena limit break that isn't done yet is that of the new form.
    if (base.piratesLimitBreakStatus >= PIRATES_LIMIT_BREAK_DONE) {
        after->piratesLimitBreakStatus = base.piratesLimitBreakStatus;
    }
    // The count has to be in place before applyLevelLimitBreak, which is handed nothing but the
    // new form.
    after->levelLimitBreakCompositionCount = base.levelLimitBreakCompositionCount;
    applyLevelLimitBreak(*after);
    // A usual evolution to a different base ability starts again at level 1. With the same base
    // ability, or with any other type of evolution, level 6 stays 6, and a level of 0 is raised to
    // 1.
    const bool keepsSkill = pattern.evolutionType != MstEvolutionModel::EVOLUTION_TYPE_NOMAL ||
                            base.baseAbilityId == after->baseAbilityId;
    if (after->abilityId > 0) {
        after->setAbility(after->abilityId, keepsSkill ? std::max(base.abilityLevel, 1) : 1,
                          base.limitBreakAbilityTurnPlus);
    }
    return after;
}

namespace {

// Of two forms, the one that the crew uses counts.
int getCost(const CharacterDataDetail& character, int form) {
    const CharacterDataDetail* const child =
        character.hasVersusChildCharacters ? character.getChildCharacterAt(form) : nullptr;
    // A form without a child of its own falls back to the cost of the whole character.
    return child ? child->cost : character.cost;
}

void checkCrews(const DeckManager& decks, int bit, const CharacterDataDetail& base,
                const CharacterDataDetail& after, EvolvedCrews& result) {
    // Findings are only added to the result, so the calls for the several deck types can share
    // one.
    const int most = UserDataManager::getInstance().createUserData().getMaxDeckCost();
    const bool isCoop = decks.getType() == DECK_TYPE_MULTI_QUEST_EVENT;
    for (size_t number = 0; number < decks.getDeckCount(); ++number) {
        const Deck& deck = decks.getDeck(number);
        // He is looked for among the members first and then among the supporters; a negative place
        // means that he isn't there. A crew with him in neither role is passed over.
        const int place = deck.getCharacterPosition(base.userCharacterId);
        const bool isSupporter = place < 0;
        const int payingPlace =
            isSupporter ? deck.getSupportCharacterPosition(base.userCharacterId) : place;
        if (payingPlace < 0) {
            continue;
        }
        // The deck's sum still holds the old cost, so only the difference is added. With a sum of
        // 118, costs of 20 before and 25 after and a limit of 120, 123 is too dear. For a member,
        // both costs are those of the form chosen in this deck; a supporter has no such choice.
        const int more = isSupporter ? after.cost - base.cost
                                     : getCost(after, deck.getCharacterData(place)->childIndex) -
                                           getCost(base, deck.getCharacterData(place)->childIndex);
        const int sum = deck.getSumOfCost(isCoop ? Deck::MULTI_BATTLE_LEADER : -1);
        // In a coop crew a change at the leader's place, his supporter included, never makes it
        // too dear.
        const bool counts = !isCoop || payingPlace != Deck::MULTI_BATTLE_LEADER;
        if (counts && sum + more > most) {
            result.tooDear |= bit;
        }
        if (isSupporter) {
            continue;
        }
        // The place may have no supporter. This is asked only where he is a member himself, as the
        // new form might no longer suit the one who supports him.
        const DeckCharacter& supporter = deck.getSupportCharacterData(place);
        if (supporter && getSupportState(*supporter, &after) == SUPPORT_STATE_OF_NO_USE) {
            result.hasWrongSupporter = true;
        }
    }
}

int getOwnArenaCost(const CharacterDataLite& character, ArenaKind kind) {
    // The -1 stands for no arena cost of its own. It must be replaced before subtracting, or the
    // difference between two forms would be wrong when only one has such a cost.
    const int cost = getArenaCost(character, kind);
    return cost == -1 ? character.cost : cost;
}

}  // namespace

EvolvedCrews getEvolvedCrews(const CharacterDataDetail& base, const CharacterDataDetail& after) {
    EvolvedCrews result;
    // Each kind of crew has a bit of its own, here and in the arena list below, so they combine:
    // normal quests and arena attack together give 1 + 2 = 3.
    constexpr std::pair<DECK_TYPE, int> kQuests[] = {{DECK_TYPE_NORMAL, 1},
                                                     {DECK_TYPE_MAP_GAME, 8},
                                                     {DECK_TYPE_VINCLA, 32},
                                                     {DECK_TYPE_MULTI_QUEST_EVENT, 64}};
    for (const auto& [type, bit] : kQuests) {
        checkCrews(DeckManager::getInstance(type), bit, base, after, result);
    }
    constexpr std::pair<ArenaKind, int> kArena[] = {{ArenaKind::Attack, 2},
                                                    {ArenaKind::Defence, 4},
                                                    {ArenaKind::GrandParty, 16},
                                                    {ArenaKind::AssaultRumble, 128}};
    const ArenaDecks& decks = ArenaDecks::getInstance();
    for (const auto& [kind, bit] : kArena) {
        // Doesn't depend on the single crew, so it is worked out once for each kind.
        const int more = getOwnArenaCost(after, kind) - getOwnArenaCost(base, kind);
        for (size_t number = 0; number < decks.getCount(kind); ++number) {
            const ArenaDeck& deck = decks.get(kind, number);
            bool isThere = false;
            for (int place = 0; place < ArenaDeck::PLACES; ++place) {
                // Places may be empty. He is matched by the player's id for him, so another
                // character of the same kind doesn't count.
                isThere = isThere || (deck.at(place) &&
                                      deck.at(place)->userCharacterId == base.userCharacterId);
            }
            // A crew at exactly the most is still allowed.
            if (isThere && deck.getCost(kind) + more > ArenaDeck::MOST_COST) {
                result.tooDear |= bit;
            }
        }
    }
    return result;
}
