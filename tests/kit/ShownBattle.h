#pragma once

#include <set>
#include <string>

// A battle that uses much of what there is to be seen, with the made-up resources but for one file.
// Answers what was wrong; empty when the party has won as always.
std::string fightWithout(const std::string& file);
// The files that such a battle shows and plays.
std::set<std::string> filesOfBattle();
