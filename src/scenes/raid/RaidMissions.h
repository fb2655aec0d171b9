#pragma once

class RaidScene;

// Asks how far the alliance has come with its missions, and leads to the screen that shows it.
void openRaidMissions(RaidScene& screen);
