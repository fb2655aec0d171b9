#pragma once

class Greetings;

// The first login is stamped at the tutorial's end.
bool hasLoginStamps();
void showLoginStamps(Greetings& queue);

// What the player has too much of, or got beside the game.
void leadToFullBox(Greetings& queue);
bool hasDownloadJewels();
void showDownloadJewels(Greetings& queue);
// What he drew at a festival that has ended.
bool hasFestivalStocks();
void tellOfFestivalStocks(Greetings& queue);

// The gift of a creature that was caught before the game ended.
bool hasCaughtCreature();
void offerCreaturesGift(Greetings& queue);

// Who lives on the screen: the bird with the news, and the figure that leads to the errands.
bool hasCrewStrip();
void showNewsBird(Greetings& queue);
bool areErrandsOn();
void showMascot(Greetings& queue);

// A grade that no screen has told of yet.
bool hasCompletedErrands();
void tellOfCompletedErrands(Greetings& queue);
// The errands open by themselves when there is something new in them.
bool mayOpenErrands();
void openErrands(Greetings& queue);
// There they explain themselves.
bool areErrandsUnknown();

// Once, before the lesson of the trail.
bool isTrailUnknown();
void leadToTrail(Greetings& queue);

// After the tutorial.
void showFirstHelp(Greetings& queue);
