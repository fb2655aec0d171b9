#pragma once

#include <functional>
#include <string>

class RZNormalScene;

// What the trail's screens explain, and how they are left.

void showTrailHelp(RZNormalScene& screen);
// The first pages, for whoever has never seen any.
void showTrailIntroduction(RZNormalScene& screen, const std::function<void()>& closed);
// The characters that the event makes stronger; or only those who do something on bonus grids.
void showTrailFriends(RZNormalScene& screen, bool isOnlyOnGrids,
                      const std::function<void()>& closed = {});
// Those up to the highest beaten boss are marked as reached.
void showBossRewards(RZNormalScene& screen, int beatenLevel);

// Plays over the screen, with a button from its mark "button_on" on.
void showFilmWithButton(RZNormalScene& screen, const std::string& film,
                        const std::function<void()>& closed);
// From that mark on any tap ends it.
void showFilmUntilTap(RZNormalScene& screen, const std::string& film,
                      const std::function<void()>& closed);
// Covers the screen, and goes on when nothing of it is seen any more.
void leaveByFilm(RZNormalScene& screen, const std::function<void()>& go);
