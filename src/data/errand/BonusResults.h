#pragma once

#include <string>

#include "framework/json/JsonTree.h"

// Stores what a reply gives as "bonus_results".
void creditBonusResults(yajl_val results);

// One thing that a reply gives under its own name: somebody, a title, or how many the player has
// now or gets.
void creditAsset(const std::string& name, yajl_val asset);
