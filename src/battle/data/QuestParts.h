/*
 * Describes the smaller pieces of a quest's data as plain records without behaviour. Each has a
 * fields list that pairs members with their names in the server's JSON, and QuestData::fields
 * reaches most of these records through its own list. Records nest: a Scenario holds its
 * conditions and timings, and a Cooperation holds conditions and effects of the same kind as a
 * skill's. ActionHelp has no names, as its pages are built from the master data.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/data/MissionChat.h"
#include "battle/data/SkillData.h"

// The smaller records of a quest.
namespace Quest {

// Several characters who do something together.
struct Cooperation {
    int id = 0;
    std::string name;
    std::string subName;
    std::vector<int> members;
    // The same types as in a SkillData, so conditions and effects are read in the same way for
    // both.
    std::vector<SkillCondition> conditions;
    std::vector<SkillEffect> effects;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.id, "id");
        field(self.name, "name");
        field(self.subName, "sub_name");
        // The name is singular in the reply, though it holds a list.
        field(self.members, "member");
        field(self.conditions, "conditions");
        field(self.effects, "effects");
    }
};

struct ScenarioCondition {
    int type = 0;
    std::vector<int> args;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.type, "type");
        field(self.args, "args");
    }
};

struct ScenarioTiming {
    // The first number decides how many are needed: from 90 on it stands alone, below that a
    // second must follow.
    std::vector<int> args;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.args, "args");
    }
};

// A scene of the story that plays in the battle.
struct Scenario {
    std::vector<ScenarioCondition> conditions;
    std::vector<ScenarioTiming> timings;
    int id = 0;
    std::string scenarioName;
    bool transparentBackground = false;
    // State of the battle and not part of what the server sends, hence without a name below.
    bool played = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        // The scene's conditions are called "scenario", just as the list of scenes around them is.
        field(self.conditions, "scenario");
        field(self.timings, "timing");
        field(self.id, "id");
        field(self.scenarioName, "scenario_name");
        field(self.transparentBackground, "transparent_background");
        field(self.played);
    }
};

struct QuestSounds {
    std::string normal;
    std::string boss;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.normal, "normal");
        field(self.boss, "boss");
    }
};

// A page that explains what a captain or a skill does.
struct ActionHelp {
    // The rows of the master data are put in by position as id, title and number of images, so the
    // order of these members must stay.
    int id = 0;
    std::string title;
    int descriptionImageNum = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.id, self.title, self.descriptionImageNum);
    }
};

// Groups whose characters count as one enemy.
struct EnemyCharacterMapping {
    int characterGroupId = 0;
    std::vector<int> subCharacterGroupIds;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.characterGroupId, "character_group_id");
        field(self.subCharacterGroupIds, "sub_character_group_ids");
    }
};

}  // namespace Quest
