#pragma once

#include <functional>
#include <optional>

#include "battle/run/BattleEnd.h"
#include "net/http/ServerCall.h"

namespace Quest {

struct QuestChoice;
struct QuestData;

// Why there is no battle; nothing when the server has answered well.
using StartCallback = std::function<void(RZHttpAgent&, std::optional<BattleEnd> refusal)>;

// Reserves the quest on the server and hands over what the battle is made of. That may be nothing
// at all.
void startQuest(RZHttpAgent& agent, const QuestChoice& choice,
                std::function<void(const JsonTree&)> read, StartCallback done);

// Tells the server that the battle really begins. Success means that it does, even if the reply is
// damaged: all that the battle needs came with the start.
void executeQuest(RZHttpAgent& agent, const QuestData& quest, AsyncCallback done);

}  // namespace Quest
