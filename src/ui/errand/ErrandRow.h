#pragma once

#include "data/errand/ErrandBook.h"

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

// ---- what rows and details share ----
std::string progressOf(const Errand& errand);
std::string giftOf(const Errand& errand);
// Null when the gift has no picture.
engine::Node* createGiftIcon(const Errand& errand);

}  // namespace ErrandRow
