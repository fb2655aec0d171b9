#pragma once

#include <functional>

class RZSceneBase;

// Where the player was before he went to a screen of the footer's menus, whose back button leads
// there again: home, a map, the arena. Each such place says so when it opens.
namespace LastPlace {

void set(std::function<RZSceneBase*()> create);
// The home screen when he was nowhere yet.
RZSceneBase* create();

}  // namespace LastPlace
