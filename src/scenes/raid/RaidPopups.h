#pragma once

#include <functional>
#include <string>

#include "scenes/raid/RaidEntries.h"
#include "scenes/raid/RaidRequests.h"
#include "ui/popup/Popup.h"

class RZNormalScene;

// The raid's smaller popups.
namespace RaidPopups {

using Tap = std::function<void()>;

// Tags in the text take effect.
Popup createNotice(const std::string& text, Tap ok = {});
// The same with a title, for what the player didn't ask for.
Popup createNews(const std::string& text, Tap ok = {});

// Whom the raid makes stronger.
Popup createBoosts();

// One quest without a fight, or as many as there is stamina for.
struct Skips {
    int cost = 1;
    int most = 1;
    std::function<void(int count)> chosen;
};
Popup createSkips(const Skips& skips);
// Coins, tickets and proofs first, each in one icon.
void showLoot(RZNormalScene& screen, const RaidRequests::Loot& loot);

// Asks whether an item shall raise the boss.
struct Turbo {
    Tap yes;
    Tap no;
    Tap help;  // closes the popup by itself
};
Popup createTurbo(const Quest::RaidBoss& boss, int levels, const Turbo& taps);

// What a bond between two players gives.
Popup createBondEffects(const RaidBond& bond);

// Somebody thanks the player, or he has thanked somebody.
engine::Node* createThanks(const std::string& name, int points, const Tap& ok);
Popup createThanksSent(const std::string& name, int points, Tap ok);

}  // namespace RaidPopups
