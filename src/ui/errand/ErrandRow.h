#pragma once

#include "data/errand/ErrandBook.h"
#include "ui/widgets/TapAction.h"

namespace engine {
class Node;
}

// An errand in a list, as its kind looks there.
namespace ErrandRow {

enum class List { Special, Rookie, Middle, Master, Challenge, Daily, Panel, Friend };

List listOf(ERRAND_GRADE grade);

// "isNew" marks errands that the last finished one has opened.
engine::Node* create(const Errand& errand, List list, bool isNew = false);
engine::Node* createPremium(const Errand& errand, const ErrandGroup& group);
// Any row of a list that can be tapped.
engine::Node* asButton(engine::Node* row, int touchPriority, const TapAction& action);

// ---- what rows and details share ----
std::string progressOf(const Errand& errand);
std::string giftOf(const Errand& errand);
// How long errands that end at that time are still there, in words.
std::string timeLeftOf(int64_t end, bool isSentence);
// Null when the gift has no picture.
engine::Node* createGiftIcon(const Errand& errand);

}  // namespace ErrandRow
