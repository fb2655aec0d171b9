#pragma once

class Greetings;

// Tells of events that have opened, each once a day until the player turns it off.
bool isComebackGachaNew();
void tellOfComebackGacha(Greetings& queue);
bool isBoardGameNew();
void tellOfBoardGame(Greetings& queue);
bool isRaidNew();
void tellOfRaid(Greetings& queue);
bool isArenaNew();
void tellOfArena(Greetings& queue);
bool isGrandPartyNew();
void tellOfGrandParty(Greetings& queue);
bool isArenaEventNew();
void tellOfArenaEvent(Greetings& queue);
