#pragma once

// How far the player is in the tutorial: below 1000 in it, 1001 at the guide of the world map,
// 10000 through with everything.
namespace TutorialProgress {

constexpr int kFinished = 1000;
constexpr int kWorldMap = 1001;
constexpr int kAllDone = 10000;

int get();
void set(int progress);
inline bool isInTutorial() {
    return get() < kFinished;
}

// What the screens show instead of the player's own figures.
int getCurrentMagicStoneCount();
int getCurrentHoldCharacterCount();

}  // namespace TutorialProgress
