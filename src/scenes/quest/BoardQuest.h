#pragma once

#include "scenes/quest/QuestKind.h"

// How the battles of the board game differ: they belong to the voyage, which ends with a lost one.
namespace Quest::Board {

void addVoyage(const QuestChoice& choice, std::vector<rizud::alt_json::JsonMember>& body);
// The voyage is kept before the server hears of the battle.
void begins(const QuestChoice& choice);
void takeResult(yajl_val result, const FinishedQuest& quest, ::QuestResult::FinishReply& reply,
                bool isFresh);
void tellLoss(const LostBattle& battle, RZHttpAgent& agent, AsyncCallback done);
// To the board, or to the areas when the voyage is over.
RZSceneBase* createBoard(const QuestEnd& end);

}  // namespace Quest::Board
