/*
 * Takes what the result screens need out of a won battle and turns it back into a choice of quest.
 * The constructor copies values out of the battle, and asChoice builds the choice from these
 * copies alone.
 */
#include "scenes/questresult/FinishedQuest.h"

#include "battle/actors/Battle.h"

FinishedQuest::FinishedQuest(const Quest::Battle& battle, bool isAutoUsed)
    : areaId(battle.quest.areaId),
      questId(battle.quest.questId),
      userQuestId(battle.quest.userQuestId),
      clearTurn(battle.progress.battleTurns),
      colosseum(battle.quest.colosseumData),
      voyageQuestMissionLevel(battle.quest.voyageQuestMissionLevel),
      previousAreaId(battle.quest.prevQuestData.areaId),
      previousQuestId(battle.quest.prevQuestData.questId),
      helper(battle.quest.helper),
      raid(battle.quest.raid),
      deckType(battle.quest.deckType),
      deckNumber(battle.quest.deckPosition),
      coop{battle.quest.multiBattleData.isMultiBattle,
           battle.quest.multiBattleData.isRandomMatching,
           battle.quest.multiBattleData.userCoopRoomId},
      record(battle.quest.result),
      fellowRanks(battle.quest.fellowRanks),
      isAutoUsed(isAutoUsed) {
    // Scenarios that were not played are left out, so the list may be empty. The proficiencies are
    // not set in this constructor.
    for (const Quest::Scenario& scenario : battle.quest.scenarios) {
        if (scenario.played) {
            scenarioIds.push_back(scenario.id);
        }
    }
}

Quest::QuestChoice FinishedQuest::asChoice() const {
    Quest::QuestChoice choice{
        .questId = questId,
        .areaId = areaId,
        .deckType = deckType,
        .deckPosition = deckNumber,
        .colosseumData = colosseum,
        .raid = raid,
        .helper = helper,
        .voyageQuestMissionLevel = voyageQuestMissionLevel,
        .prevQuestData = {.questId = previousQuestId, .areaId = previousAreaId}};
    // Of the battle for two only the flag is passed on; the room and the way of matching belong to
    // the finished battle and keep their defaults in the choice.
    choice.multiBattleData.isMultiBattle = coop.isCoop;
    return choice;
}
