#pragma once

#include "db/models/master/coop/MstCoopAdventureModel.h"

struct CrewKind;
class RZNormalScene;

// The event's rules: whom it favours, and who may not come along.
namespace CoopRules {

// All rules and the characters that fight better, in a popup with two pages.
void show(RZNormalScene& screen);
// The rule in words, with tags for colours.
std::string describe(const MstCoopAdventureModel::Rule& rule);

// How the crews for two are edited: as usual, below a line with the rules.
const CrewKind& crewKind();

}  // namespace CoopRules
