/*
 * Collects the characters and quest maps whose resources must stay on the phone. The add functions
 * append to one NeededResources from events, the colosseum, the board game and the player's crews,
 * without minding what is already there. findNeededResources() runs them one after another and
 * removes the repeated entries at the end, so their order doesn't matter to the outcome.
 */
#include "data/start/ResourceNeeds.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "data/quest/QuestDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstMapGameBoss.h"
#include "db/master/MstMapGameEventMapGame.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/colosseum/MstColosseumGroupModel.h"
#include "db/models/master/colosseum/MstColosseumScheduleModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/quest/MstQuestInformationModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/Clock.h"

using masterdb::MstCharacter;
using masterdb5::MstMapGameBoss;
using masterdb5::MstMapGameEventMapGame;

namespace {

// A quest needs its map and every enemy that appears in it.
void addQuest(int questId, NeededResources& needed) {
    needed.questMapPrefixes.push_back(QuestDataManager::getQuestMapPrefix(questId));
    const auto enemies = MstQuestInformationModel::getEnemyCharacterIdsFromQuestId(questId);
    needed.characterIds.insert(needed.characterIds.end(), enemies.begin(), enemies.end());
}

void addQuests(const std::vector<QuestInfo>& quests, NeededResources& needed) {
    for (const QuestInfo& quest : quests) {
        addQuest(quest.questId, needed);
    }
}

void addEvents(NeededResources& needed) {
    std::vector<QuestInfo> quests = QuestDataManager::getQuestList(MstAreaModel::SPECIAL_AREA_ID);
    // The special area holds quests of several kinds; only adventure and clash quests are kept.
    std::erase_if(quests, [](const QuestInfo& quest) {
        return quest.eventType != MstEventModel::EVENT_ADVENTURE_TYPE &&
               quest.eventType != MstEventModel::EVENT_CLASH_TYPE;
    });
    addQuests(quests, needed);
}

void addColosseum(NeededResources& needed) {
    // Only the schedules that run at this moment by the wall clock count. A colosseum that opens
    // later adds nothing yet.
    for (const auto& schedule :
         MstColosseumScheduleModel::createWithinPeriodSchedule(Clock::wallSeconds())) {
        for (const ColosseumGroup& group : MstColosseumGroupModel::getBossGroups(schedule.id)) {
            for (const ColosseumBossData& boss : group.bosses) {
                needed.characterIds.push_back(boss.characterId);
                // Each boss has quests of his own, looked up by area and boss, and they bring
                // their maps and enemies along through addQuest().
                addQuests(QuestDataManager::getColosseumQuestList(static_cast<int>(group.areaId),
                                                                  boss.id),
                          needed);
            }
        }
    }
}

// The boards on which the player's league plays.
void addMapGame(NeededResources& needed) {
    const auto& events = MapGameEventDataManager::getInstance();
    if (!events.isEventActive()) {
        return;
    }
    // Goes from the player's league to its boards, from the boards to their bosses and from those
    // to the quests. Without an active event there is no league to start from, hence the check
    // above.
    const auto boards = findRows<MstMapGameEventMapGame>(MstMapGameEventMapGame::LeagueId ==
                                                         events.getMapGameEventUserLeagueId())
                            .all(&MstMapGameEventMapGame::mapGameId);
    for (const int64_t questId : findRows<MstMapGameBoss>(MstMapGameBoss::MapGameId.in(boards))
                                     .all(&MstMapGameBoss::questId)) {
        addQuest(static_cast<int>(questId), needed);
    }
}

// The pictures of a skill may be those of another character.
void addCharacter(const CharacterDataDetail& character, NeededResources& needed) {
    needed.characterIds.push_back(character.characterId);
    const int effectId = MstCharacterModel::getSkillEffectId(character.characterId);
    // -1 means that the skill names no other character; it must not get among the ids.
    if (effectId != -1) {
        needed.characterIds.push_back(effectId);
    }
    // The children add only their own ids: their skills and any children of theirs are not
    // followed.
    for (const CharacterDataDetail& child : character.childCharacters) {
        needed.characterIds.push_back(child.characterId);
    }
}

void addCrews(NeededResources& needed) {
    for (DeckManager* const manager : DeckManager::all()) {
        // A manager without decks may just not have read them yet. One whose player really has
        // none loads again and then skips the loop below.
        if (manager->getDeckCount() == 0) {
            manager->loadDecks();
        }
        for (size_t index = 0; index < manager->getDeckCount(); ++index) {
            const Deck& deck = manager->getDeck(index);
            for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
                const DeckCharacter& character = deck.getCharacterData(slot);
                // An empty slot, which must not be dereferenced.
                if (!character) {
                    continue;
                }
                addCharacter(*character, needed);
                // It can become its other forms while it fights.
                const auto whole =
                    character->isVersusForm()
                        ? CharacterDataFactory::createHoldCharacter(character->userCharacterId)
                        : nullptr;
                if (whole) {
                    addCharacter(*whole, needed);
                }
            }
        }
    }
}

// std::ranges::unique only removes equal neighbours, so the sorting must come first: 7, 3, 7
// becomes 3, 7, 7 and then 3, 7. It serves both the ids and the map prefixes.
void sortOnce(auto& values) {
    std::ranges::sort(values);
    const auto repeated = std::ranges::unique(values);
    values.erase(repeated.begin(), repeated.end());
}

}  // namespace

NeededResources findNeededResources() {
    NeededResources needed;
    addEvents(needed);
    addColosseum(needed);
    addMapGame(needed);
    for (const int64_t id :
         findRows<MstCharacter>(MstCharacter::CharacterType.in(std::vector{900, 910}) &&
                                MstCharacter::Enable > 0)
             .all(&MstCharacter::serverId)) {
        needed.characterIds.push_back(id);
    }
    addCrews(needed);
    sortOnce(needed.characterIds);
    sortOnce(needed.questMapPrefixes);
    return needed;
}
