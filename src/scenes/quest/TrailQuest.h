#pragma once

#include "scenes/quest/QuestKind.h"

// How quests of a trail differ: they begin and end on its map.
namespace Quest::Trail {

void takeResult(yajl_val result, const FinishedQuest& quest, ::QuestResult::FinishReply& reply,
                bool isFresh);
// The map asks the server itself how the battle went. What couldn't begin leads to the entrance.
RZSceneBase* createNext(const QuestEnd& end);

}  // namespace Quest::Trail
