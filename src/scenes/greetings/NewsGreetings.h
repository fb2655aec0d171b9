#pragma once

class Greetings;

// What the operators, friends and the inbox have to tell since the login.
bool hasImportantNews();
void showImportantNews(Greetings& queue);
bool hasCampaigns();
void showCampaigns(Greetings& queue);
bool hasNotices();
void showNotices(Greetings& queue);
bool hasNewsOfFriend();
void tellOfFriend(Greetings& queue);
bool hasLoginBonus();
void showLoginBonus(Greetings& queue);
bool hasImportantMessage();
void tellOfImportantMessage(Greetings& queue);
bool isInboxFull();
void tellOfFullInbox(Greetings& queue);
// New mail that isn't worth a popup.
bool hasOtherMail();
void forgetMail(Greetings& queue);
// Gifts that the player can take for less than a day more; told once a day.
bool isMailExpiring();
void tellOfExpiringMail(Greetings& queue);
