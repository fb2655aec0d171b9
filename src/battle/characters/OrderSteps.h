#pragma once

#include <memory>
#include <vector>

#include "battle/actors/Orders.h"

namespace Quest {

class CharacterScElm;
class Step;
struct ToldStrike;

// What a character does, step by step, when it takes up the order.
void addStepsOf(CharacterScElm& character, const orders::Any& order);
// The run to the place from which it strikes its target.
std::unique_ptr<Step> runToTarget(CharacterScElm& character);
// The same for an attack that the partner's log tells. A rush strikes several times.
void addToldAttack(CharacterScElm& character, const std::vector<ToldStrike>& strikes);

}  // namespace Quest
