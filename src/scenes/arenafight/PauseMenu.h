#pragma once

#include <functional>

class RZNormalScene;

namespace arenafight {

struct FightDescription;
enum class GameMode;

// The menu for which a fight stands still. Its opener says what giving up, or skipping, means.
namespace PauseMenu {

struct Answers {
    std::function<void()> retire;
    std::function<void()> skip;
    std::function<void()> optionsChanged;
    std::function<void()> closed;
};
void show(RZNormalScene& screen, const FightDescription& fight, GameMode game, Answers answers);
// Only the question whether to skip the fight, without the menu.
void askToSkip(RZNormalScene& screen, GameMode game, Answers answers);

}  // namespace PauseMenu
}  // namespace arenafight
