#pragma once

#include <functional>

class RZNormalScene;

// The help texts of the board, a button for each.
namespace BoardHelp {

void show(RZNormalScene& screen, const std::function<void()>& closed);
// What one more battle means.
void showBattles(RZNormalScene& screen, const std::function<void()>& closed);
void showCards(RZNormalScene& screen, const std::function<void()>& closed);

}  // namespace BoardHelp
