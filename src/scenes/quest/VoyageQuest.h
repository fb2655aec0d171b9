#pragma once

#include "scenes/quest/QuestKind.h"

// How quests of the voyage differ: missions of a level, points for those that are new.
namespace Quest::Voyage {

bool isOutOfReach(const QuestChoice& choice, const ::Deck& crew, const CharacterDataDetail* helper);
void addLevel(const QuestChoice& choice, std::vector<rizud::alt_json::JsonMember>& body);
void begins(const QuestChoice& choice);
void takeResult(yajl_val result, const FinishedQuest& quest, ::QuestResult::FinishReply& reply,
                bool isFresh);
void addRewards(RewardPopupHelper& popups, const ::QuestResult::FinishReply& reply);
// Leads to the island's quests; "once more" leads to the missions of the same quest.
RZSceneBase* createMap(const QuestEnd& end);
RZSceneBase* createMissions(const QuestEnd& end);

}  // namespace Quest::Voyage
