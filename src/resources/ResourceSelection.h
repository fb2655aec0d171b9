#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "resources/ResourceType.h"

struct ResEntry;

// Entries that the server marks for a stage of the game.
enum RESOURCE_SUB_TYPE : int { SUB_TYPE_TUTORIAL = 0, SUB_TYPE_FIRST_TIME = 1, SUB_TYPE_NONE = 2 };

enum RESOURCE_CONTENT_ID_CHECKMODE : int {
    CONTENT_ID_CHECK_OFF = 0,
    CONTENT_ID_CHECK_RESTRICT = 1,  // only entries whose content is named
    CONTENT_ID_CHECK_INCLUDE = 2,   // those whatever their type, and all that the type selects
};

// The part of the server's list that an update is about.
struct ResourceSelection {
    RESOURCE_TYPE type = RESOURCE_ALL;
    RESOURCE_SUB_TYPE subType = SUB_TYPE_NONE;
    RESOURCE_CONTENT_ID_CHECKMODE contentIdCheckMode = CONTENT_ID_CHECK_OFF;
    std::set<int64_t> contentIds = {};
    // Types that other screens fetch when they need them.
    std::vector<RESOURCE_TYPE> ignoreTypes = {};

    // What RESOURCE_QUEST is about.
    std::set<int64_t> questCharacterIds = {};
    std::set<int64_t> questSkillIds = {};
    std::vector<std::string> questMapPrefixes = {};

    bool selects(const ResEntry& entry) const;
    bool leavesOut(const ResEntry& entry) const;

private:
    bool selectsForQuest(const ResEntry& entry) const;
};
