#pragma once

#include <string>

#include "data/arena/ArenaFightRecord.h"
#include "data/arena/FightResult.h"

// What the server is told of a fight that has ended.
std::string getReport(const FightResult& result, FightType type, bool wasSkipped);
