#pragma once

class RZNormalScene;

// What may end while the player is on one of its screens.
enum class ArenaPeriod { Season, GrandParty, Event };

bool isRunning(ArenaPeriod period);

// If it is over, tells so and leads out: of a season to the arena's entrance, of an event home.
bool checkArenaPeriod(RZNormalScene& screen, ArenaPeriod period);
