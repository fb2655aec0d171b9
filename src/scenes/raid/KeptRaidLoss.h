#pragma once

#include <optional>

#include "battle/data/RaidQuest.h"

// A fight against a boss that was interrupted, and that the player didn't want to go on with. He is
// told how it ended when he comes to the raid again.
void keepRaidLoss(const Quest::RaidQuest& raid);
// Once. Nothing when there is none, or one of a raid that is over.
std::optional<Quest::RaidQuest> takeRaidLoss();
