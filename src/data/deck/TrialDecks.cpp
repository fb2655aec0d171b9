/*
 * Builds the crews that a quest lends from its master rows. For each deck model the rows of six
 * places are read, and createCharacter() turns each into a raised character with plus points and
 * team skills, which then goes to the leader, a crew place or the helper. Co-op quests can give
 * several decks, others at most one.
 */
#include "data/deck/TrialDecks.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/HighestForm.h"
#include "data/character/LevelLimitBreak.h"
#include "data/character/VersusForms.h"
#include "db/models/master/quest/MstTrialCharacterModel.h"
#include "db/models/master/quest/MstTrialDeckModel.h"

namespace {

using TrialRow = MstTrialCharacterModel;
using Detail = std::unique_ptr<CharacterDataDetail>;

constexpr int kPlaces = 6;
constexpr int kHighestTeamSkill = 5;

void addPlus(CharacterDataDetail& character, const TrialRow& row) {
    // One plus point is worth 5 health, 2 attack or 1 restoration, so 100 points of health add
    // 500. The worth is added to the stats as they are, so a second call for the same character
    // would count it twice.
    constexpr int kHealth = 5;
    constexpr int kAttack = 2;
    character.healthPlus = row.healthPlus;
    character.health += kHealth * row.healthPlus;
    character.attackDamagePlus = row.attackDamagePlus;
    character.attackDamage += kAttack * row.attackDamagePlus;
    character.restorationPlus = row.restorationPlus;
    character.restoration += row.restorationPlus;
}

void raise(CharacterDataDetail& character, const TrialRow& row) {
    setMaxLevelParamter(character);
    // The two counts are alternatives here and are not added: with 3 and 5 the sequence becomes 5.
    character.limitBreakSequence =
        std::max(character.limitBreakCount, character.extensionLimitBreakCount);
    addPlus(character, row);
    // The forms hold stats of their own, so each gets the same points as the character above them.
    for (CharacterDataDetail& child : character.childCharacters) {
        addPlus(child, row);
    }
}

void takeTeamSkills(CharacterDataDetail& character, const TrialRow& row) {
    // The row's skills replace those the character came with. An id of 0 is an empty slot: ids 7,
    // 0, 9, 0, 0 leave two skills, in that order.
    character.optionSkills.clear();
    for (const int id :
         {row.optionSkill1Id.value(), row.optionSkill2Id.value(), row.optionSkill3Id.value(),
          row.optionSkill4Id.value(), row.optionSkill5Id.value()}) {
        if (id != 0) {
            character.optionSkills.push_back({id, kHighestTeamSkill});
        }
    }
    character.unlockedOptionSkillCount = -1;
}

DeckCharacter createCharacter(const TrialRow& row) {
    Detail character = CharacterDataFactory::createCharacterDataFromMasterData(row.characterId);
    if (!character) {
        return nullptr;
    }
    // The whole character is raised, and its form goes along.
    if (const Detail whole =
            character->isVersusForm() ? VersusForms::createWhole(*character) : nullptr) {
        raise(*whole, row);
        // The form is made only after the raise, so that it is built from the raised whole. The
        // character from the master data is dropped here.
        character = VersusForms::createForm(*whole, whole->childIndex);
    } else {
        if (character->hasChildCharacters) {
            character->childIndex = row.defaultMultipleChildCharacterIndex;
        }
        raise(*character, row);
    }
    // This has to follow the branches above, since one of them replaces the character and the
    // skills must go to the one returned.
    takeTeamSkills(*character, row);
    if (row.levelLimitBroken) {
        previewHighestLevelLimitBreak(*character);
    }
    return character;
}

}  // namespace

std::vector<TrialDeck> createTrialDecks(int questId, bool isCoop) {
    std::vector<MstTrialDeckModel> models;
    if (isCoop) {
        models = MstTrialDeckModel::getTrialDecks(questId);
    } else if (const auto model = MstTrialDeckModel::getTrialDeck(questId)) {
        models.push_back(*model);
    }
    std::vector<TrialDeck> decks;
    for (const MstTrialDeckModel& model : models) {
        TrialDeck lent;
        lent.trialDeckId = model.serverId;
        lent.deck.lentShipId = model.shipId;
        for (int place = 1; place <= kPlaces; ++place) {
            const auto row = TrialRow::getTrialCharacterModel(model.serverId, place);
            if (!row) {
                // One missing row gives up all decks, also those already finished, so the caller
                // gets each deck with all its rows or nothing.
                return {};
            }
            // An unknown one leaves his place empty.
            DeckCharacter character = createCharacter(*row);
            // The first one leads a co-op battle; elsewhere the last one is the helper.
            if (isCoop && place == 1) {
                lent.deck.setMultiBattleLeaderCharacterData(std::move(character));
            } else if (isCoop) {
                // The leader took place 1, so places 2 to 6 become indices 0 to 4. Outside co-op,
                // places 1 to 5 do.
                lent.deck.setCharacterData(place - 2, std::move(character));
            } else if (place == kPlaces) {
                lent.friendCharacter = std::move(character);
            } else {
                lent.deck.setCharacterData(place - 1, std::move(character));
            }
        }
        decks.push_back(std::move(lent));
    }
    return decks;
}
