#pragma once

#include <cstdint>
#include <string>

class ServerObject;

// What the player has so many of: money, points, tickets, items. Each kind has several names in the
// master data and at the server; all of them do here. What only the server counts is left alone.
namespace Goods {

// "QuestKey" for "Item::QuestKey", "GiftItem::ItemQuestKey" and "item_quest_key".
std::string kindOf(const std::string& name);

// Up to the most that he can have. With "areFiguresTold" the same reply has the player's figures,
// in which money and some more are counted already.
void add(const std::string& name, int64_t id, int64_t quantity, bool areFiguresTold = true);

// A gift of a reply, which tells how many he has now ("total") or how many have come.
void take(const std::string& name, const ServerObject& gift);

// How many more he can have.
int64_t getRoom(const std::string& name, int64_t id);

}  // namespace Goods
