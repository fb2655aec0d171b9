#pragma once

#include <map>

#include "data/growth/Evolution.h"

// What makes a character stronger for items. Each is sent once, since a second try would take the
// items again; its reply is stored as a whole.

// Opens all cells up to that sequence.
void openLimitBreakCells(uint64_t id, int sequence, RZHttpAgent& agent, GiftsCallback done);
void raiseProficiency(uint64_t id, const std::map<int64_t, int>& items, RZHttpAgent& agent,
                      AsyncCallback done);
void openArenaLimitBreak(uint64_t id, RZHttpAgent& agent, AsyncCallback done);
void addPencilEffect(uint64_t id, int step, RZHttpAgent& agent, GiftsCallback done);
