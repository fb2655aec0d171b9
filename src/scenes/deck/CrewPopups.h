#pragma once

#include <string>

#include "data/character/EventCharacterBoosts.h"
#include "data/deck/TeamSkills.h"

class CharacterDataDetail;
class Deck;
class RZNormalScene;

// What the player can ask about a crew: popups over its screen.
namespace CrewPopups {

// All team skills; a tap on one explains it.
void showTeamSkills(RZNormalScene& screen, const TeamSkills& skills);
// With a help button, where the skill has a page of help.
void showCaptainSkill(RZNormalScene& screen, const CharacterDataDetail& captain);
// The skills of all members who have one. The helper may be null.
void showMemberSkills(RZNormalScene& screen, const Deck& crew, const CharacterDataDetail* helper);

// Tells what a crew lacks that can't be left as it is.
void showNeeded(RZNormalScene& screen, const std::string& needed);

// By what an event makes a character stronger. Helpers gain more.
struct Boost {
    EventCharacterBoosts::Event event;
    const CharacterDataDetail& character;
    bool isHelper = false;
};
void showBoost(RZNormalScene& screen, const Boost& boost);

}  // namespace CrewPopups
