#pragma once

#include <string>
#include <vector>

#include "arenafight/Fight.h"

// A plain fighter, and what else his record says.
struct MadeFighter {
    int position = 1;
    int health = 1000;
    int attack = 100;
    int armour = 50;
    int speed = 10;
    int restoration = 50;
    // Further members, as JSON.
    std::string more = {};

    std::string text() const;
};

// The description of a fight of the arena, as the server writes it.
struct MadeFight {
    std::vector<MadeFighter> own = {{.speed = 12}};
    std::vector<MadeFighter> other = {{}};
    std::string rule = R"({"rule_type":2,"limit_time":90,"trigger_time":30})";
    std::string effects = "{}";
    int seed = 7;
    int battleType = 1;
    // Further members of the stage, of the teams and of the whole, as JSON.
    std::string stage = {};
    std::string ownTeam = {};
    std::string otherTeam = {};
    std::string more = {};

    std::string text() const;
    arenafight::FightDescription description() const;
    arenafight::Fight start(const arenafight::FightMode& mode = {}) const;
    // Past its opening.
    arenafight::Fight opened(const arenafight::FightMode& mode = {}) const;
};

// A skill with these effects, as JSON.
std::string madeSkill(const std::string& effects, int interval = 10, const std::string& more = {});

// All events of a fight, a line each.
std::string logOf(arenafight::Fight fight);
// Runs until an event of this kind comes, and tells it; its tick is 0 if none does.
arenafight::FightEvent runTo(arenafight::Fight& fight, arenafight::EventKind kind,
                             arenafight::FighterId who = arenafight::NOBODY);
