#pragma once

class QuestInfo;
namespace engine {
class Sprite;
}

// A quest's sign in lists, with its difficulty, its stamina and what the player still gets there.
namespace QuestIcon {

engine::Sprite* createEventQuestIcon(const QuestInfo& quest);
// The sign on a map, where stories show their number.
engine::Sprite* createMapQuestIcon(const QuestInfo& quest);
// The sign for one fight of many; the last one is larger.
engine::Sprite* createColosseumQuestIcon(const QuestInfo& quest, int number, bool isLast);

}  // namespace QuestIcon
