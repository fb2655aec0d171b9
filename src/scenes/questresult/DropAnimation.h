#pragma once

class RZSSPlayer;
namespace QuestResult {
struct DropItem;
}

// The little animation in which a drop opens, with its own picture and the frame of whoever brought
// it. Null for what has none.
RZSSPlayer* createDropAnimation(const QuestResult::DropItem& drop);
