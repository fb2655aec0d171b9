#pragma once

#include <functional>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/Settlement.h"
#include "ui/reward/ResultFilm.h"

struct Popup;

// What happened to the player's crews while he was away.
namespace DefencePopups {

// Of the present phase: a film that counts.
ResultFilm::Content createFilm(const ArenaDefences& defences);
// Of an earlier one.
Popup createForPast(const ArenaDefences& defences, std::function<void()> closed);
// A fight that he left counts as lost.
Popup createForLoss(const Settlement& settlement, bool isOfPresentPhase,
                    std::function<void()> closed);

}  // namespace DefencePopups
