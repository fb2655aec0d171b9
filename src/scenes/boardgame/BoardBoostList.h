#pragma once

class RZNormalScene;

// Whom the event favours, and by what.
namespace BoardBoostList {

void show(RZNormalScene& screen);

}  // namespace BoardBoostList
