#pragma once

namespace Quest {

class Arguments;
struct Battle;

// Whether the crew is made up as a mission asks.
bool isCrewAsAsked(const Battle& battle, const Arguments& args);

}  // namespace Quest
