#pragma once

class Greetings;

// The first login is stamped at the tutorial's end.
bool hasLoginStamps();
void showLoginStamps(Greetings& queue);

// Too many characters, and jewels for a download.
void leadToFullBox(Greetings& queue);
bool hasDownloadJewels();
void showDownloadJewels(Greetings& queue);
// What he drew at a festival that has ended.
bool hasFestivalStocks();
void tellOfFestivalStocks(Greetings& queue);

// The gift of a creature that was caught before the game ended.
bool hasCaughtCreature();
void offerCreaturesGift(Greetings& queue);

// Figures that stay on the screen: the bird with the news, and the one that leads to the errands.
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
// Whether the player has yet to see the errands, whose screen then explains them.
bool areErrandsUnknown();

// Whether the player still has to be led to the trail, for its lesson.
bool isTrailUnknown();
void leadToTrail(Greetings& queue);

// The help that follows the tutorial.
void showFirstHelp(Greetings& queue);
