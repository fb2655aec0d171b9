#pragma once

#include "battle/actors/Orders.h"

namespace Quest {

class CharacterScElm;

// What a character does, step by step, when it takes up the order.
void addStepsOf(CharacterScElm& character, const orders::Any& order);

}  // namespace Quest
