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
// With help, where there is some.
void showCaptainSkill(RZNormalScene& screen, const CharacterDataDetail& captain);
// Of all who have one. The helper is null for nobody.
void showMemberSkills(RZNormalScene& screen, const Deck& crew, const CharacterDataDetail* helper);

// What a crew lacks that can't stay so.
void showNeeded(RZNormalScene& screen, const std::string& needed);

// What an event does for a character. Friends who help do more.
struct Boost {
    EventCharacterBoosts::Event event;
    const CharacterDataDetail& character;
    bool isHelper = false;
};
void showBoost(RZNormalScene& screen, const Boost& boost);

}  // namespace CrewPopups
