#pragma once

#include <cstddef>

class CrewEditor;

// Over a party's page: a tap on a member makes him its leader.
namespace ArenaLeaderChoice {

void show(CrewEditor& editor, size_t party);

}  // namespace ArenaLeaderChoice
