#pragma once

class RZNormalScene;
class RZSceneBase;

// The way of a new player through his first hour: a screen for each step, with what is explained
// there. Where he is, the device remembers; so who was interrupted goes on there, and who has taken
// a step before, or can't, is led past it.
namespace TutorialRoad {

// The numbers that the server and the device know the steps by.
enum Step {
    START = 2,
    BATTLE_WON = 86,
    BACK_ON_MAP = 88,
    HOME = 89,
    POWER_UP = 90,
    POWERED_UP = 92,
    EVOLUTION = 95,
    EVOLVED = 97,
    DRAW = 98,
    DRAWN = 99,
    CREW = 101,
    NAME = 105,
    DOWNLOAD = 106,
    FINISHED = 1000,
};

// For ScreenEntries::tutorial: where the player is now.
RZSceneBase* createScreen();
// The player is through with the step before.
void goOn(RZSceneBase& screen, Step next);

}  // namespace TutorialRoad
