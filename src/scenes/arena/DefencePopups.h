#pragma once

#include <functional>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/Settlement.h"
#include "ui/reward/ResultFilm.h"

class RZPopupWindow;

// What happened to the player's crews while he was away.
namespace DefencePopups {

// Of the present phase: a film that counts.
ResultFilm::Content createFilm(const ArenaDefences& defences);
// Of an earlier one.
RZPopupWindow* createForPast(const ArenaDefences& defences, const std::function<void()>& close);
// A fight that he left counts as lost.
RZPopupWindow* createForLoss(const Settlement& settlement, bool isOfPresentPhase,
                             const std::function<void()>& close);

}  // namespace DefencePopups
