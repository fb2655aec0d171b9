#pragma once

#include "data/event/EventStanding.h"

namespace engine {
class Node;
}

// In place of a ranking's list: the rank of the player's alliance, and where that lies among all.
engine::Node* createAllianceRankPage(const EventStanding& standing);
