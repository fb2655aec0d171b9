#pragma once

class Greetings;

// What the player hears of the area or challenge that he has just won. It comes again until
// forgetQuest().
bool hasAreaGifts();
void showAreaGifts(Greetings& queue);
bool hasChallengeGifts();
void showChallengeGifts(Greetings& queue);

// After the first clear of an area.
bool hasOpenedChallenges();
void tellOfChallenges(Greetings& queue);
bool hasDiscoveredArea();
void tellOfNextArea(Greetings& queue);
bool hasPhoneAchievement();
void unlockPhoneAchievements(Greetings& queue);
bool hasClearedArea();
void playAreaVoice(Greetings& queue);

bool hasToldOfQuest();
void forgetQuest(Greetings& queue);
