#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"

// The owned characters that the player has put on the home screen, in five places; 0 where there is
// none.
using HomePlaces = std::array<uint64_t, 5>;

HomePlaces getHomePlaces();
// Lists ask once for all of them.
std::set<uint64_t> getHomeCharacterIds();

// Sends them to the server. What it gives for a change stays here until the home shows it.
void saveHomePlaces(RZHttpAgent& agent, const HomePlaces& places, AsyncCallback done);
const std::vector<QuestResult::Bonus>& getHomeBonuses();
std::vector<QuestResult::Bonus> takeHomeBonuses();
