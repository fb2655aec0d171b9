#pragma once

#include <string>
#include <string_view>
#include <vector>

// What screens ask for when they need downloaded resources. A type stands for the containers of
// one or more type names; those are what the server's list calls them, and their folders.
enum RESOURCE_TYPE : int {
    RESOURCE_DATABASE = 0,

    // One packaged file each.
    RESOURCE_MAIN_FILE = 1,
    RESOURCE_OPENING_FILE = 2,
    RESOURCE_LOADING_FILE = 3,
    RESOURCE_FILLER_FILE = 18,

    // What a screen needs to show characters. Their containers are shared: each is attached until
    // the last screen has cleared it.
    RESOURCE_CHARACTERS = 8,
    RESOURCE_CHARACTER_PICTURES = 9,
    // All that the tutorial's gacha shows of a character.
    RESOURCE_CHARACTERS_WITH_VOICE = 39,

    RESOURCE_AREA_MAP = 5,
    RESOURCE_BANNER = 6,
    RESOURCE_CHARACTER_FACE = 10,
    RESOURCE_CHARACTER_SD = 11,
    RESOURCE_CHARACTER_SKILL = 12,
    RESOURCE_QUEST_MAP = 13,
    RESOURCE_SCENARIO = 14,
    RESOURCE_SHIP = 15,
    RESOURCE_BUR_RIN = 16,
    RESOURCE_WORLD_MAP = 17,
    RESOURCE_VE = 19,
    RESOURCE_UI = 20,
    RESOURCE_SE = 21,
    RESOURCE_BGM = 22,
    RESOURCE_VOICE = 23,
    RESOURCE_KIT_BGM = 24,
    RESOURCE_KIT_VOICE = 25,
    RESOURCE_KIT_SE = 26,
    RESOURCE_CAMPAIGN = 27,
    RESOURCE_EVENT = 28,
    RESOURCE_APP_INFO = 29,
    RESOURCE_TEAM_SKILL = 30,
    RESOURCE_COLOSSEUM = 31,
    RESOURCE_MAP_GAME = 32,
    RESOURCE_POTENTIAL_SKILL = 33,
    RESOURCE_COLLECTION_GET = 34,
    RESOURCE_COLLECTION_BASE = 35,
    RESOURCE_CHARACTER_MOVIE = 36,
    RESOURCE_CHARACTER_IMMERSIVE_ILLUST = 37,
    RESOURCE_CHARACTER_IMMERSIVE_MOVIE = 38,

    // What a quest needs; only for downloads.
    RESOURCE_QUEST = 40,
    RESOURCE_ALL = 41,
};

// Empty for packaged files and where the type is no selection by name.
const std::vector<std::string>& type2TypeName(RESOURCE_TYPE type);
bool hasTypeName(RESOURCE_TYPE type, std::string_view name);
// RESOURCE_ALL for a name that no type stands for.
RESOURCE_TYPE typeName2Type(std::string_view name);

// The packaged file of a type, or null.
const char* packagedFileOf(RESOURCE_TYPE type);
