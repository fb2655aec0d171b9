#pragma once

#include "scenes/quest/QuestKind.h"

// How quests of a raid differ from those of the map.
namespace RaidQuests {

void addToStart(const Quest::QuestChoice& choice, std::vector<rizud::alt_json::JsonMember>& body);
// By this status the server says that somebody else was faster.
constexpr int TOO_LATE_STATUS = 513;
Quest::BattleEnd judgeStart(const RZHttpError& error);
void begun(const Quest::QuestChoice& choice);

void tellDamage(const Quest::LostBattle& battle, RZHttpAgent& agent, AsyncCallback done);
void takeResult(yajl_val result, const FinishedQuest& quest, QuestResult::FinishReply& reply,
                bool isFresh);
// The raid, which tells how the battle ended.
RZSceneBase* createScreen(const Quest::QuestEnd& end);

}  // namespace RaidQuests
