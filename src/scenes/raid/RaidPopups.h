#pragma once

#include <functional>
#include <string>

#include "scenes/raid/RaidEntries.h"
#include "scenes/raid/RaidRequests.h"
#include "ui/widgets/RZPopupWindow.h"

// The raid's smaller popups, for the screen's own popups to show.
namespace RaidPopups {

using Tap = std::function<void()>;

// The tags of the text hold.
RZPopupWindow* createNotice(const std::string& text, const Tap& ok);
// The same with a title: of what the player did not ask for.
RZPopupWindow* createNews(const std::string& text, const Tap& ok);

struct Answer {
    std::string label;
    Tap tap;
};
RZPopupWindow* createQuestion(const std::string& text, const Answer& first, const Answer& second);

// Whom the raid makes stronger.
RZPopupWindow* createBoosts(const Tap& close);

// One quest without a fight, or as many as there is stamina for.
struct Skips {
    int cost = 1;
    int most = 1;
    std::function<void(int count)> chosen;
};
RZPopupWindow* createSkips(const Skips& skips, const Tap& close);
// Coins, tickets and proofs first, each in one icon.
RZPopupWindow* createLoot(const RaidRequests::Loot& loot, const Tap& close);

// Asks whether an item shall raise the boss.
struct Turbo {
    Tap yes;
    Tap no;
    Tap help;
};
RZPopupWindow* createTurbo(const Quest::RaidBoss& boss, int levels, const Turbo& taps);

// What a bond between two players gives.
RZPopupWindow* createBondEffects(const RaidBond& bond, const Tap& close);

// Somebody thanks the player, or he has thanked somebody.
engine::Node* createThanks(const std::string& name, int points, const Tap& ok);
RZPopupWindow* createThanksSent(const std::string& name, int points, const Tap& ok);

}  // namespace RaidPopups
