#pragma once

#include "framework/json/JsonTree.h"

// Stores what a reply gives as "bonus_results": the new total of a figure, or things that are added
// to the player's.
void creditBonusResults(yajl_val results);
