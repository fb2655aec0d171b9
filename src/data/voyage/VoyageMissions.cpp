/*
 * Judges whether a crew fulfils the missions of a voyage quest. areMet() fetches the quest's
 * mission rows up to a level and hands each to isMet(), which looks up the check for the mission's
 * type in kKinds and runs it on the entries of the JSON constraints. The checks share a few
 * helpers that gather a character's values, count the characters who have a wanted one and compare
 * that count with bounds. A type without an entry in kKinds passes here.
 */
#include "data/voyage/VoyageMissions.h"

#include <algorithm>
#include <functional>
#include <map>
#include <numeric>

#include "db/models/Rows.h"
#include "db/models/master/voyage/MstVoyageQuestMissionModel.h"
#include "framework/json/ServerObject.h"

using Character = CharacterDataDetail;
using Crew = std::span<const Character* const>;
using Values = std::vector<int>;

namespace {

constexpr int kAttributes = 5;

// The attributes of a character who fights; a pair has only those of its members.
Values attributesOf(const Character& character) {
    Values values;
    for (const Character& member : character.childCharacters) {
        values.push_back(member.attribute);
    }
    return character.hasChildCharacters ? values : Values{character.attribute};
}

Values typesOf(const Character& character) {
    Values values{character.characterType, character.subCharacterType};
    for (const Character& member : character.childCharacters) {
        values.insert(values.end(), {member.characterType, member.subCharacterType});
    }
    return values;
}

Values groupsOf(const Character& character) {
    Values values{character.groupId};
    for (const Character& member : character.childCharacters) {
        values.push_back(member.groupId);
    }
    return values;
}

// Counts characters, not matches: a pair whose two members both have attribute 3 adds one, and a
// pair with attributes 3 and 4 adds one to the count of either.
int64_t count(Crew crew, Values (*valuesOf)(const Character&), int64_t value) {
    return std::ranges::count_if(crew, [&](const Character* character) {
        return std::ranges::count(valuesOf(*character), value) > 0;
    });
}

// Both bounds are inclusive, and -1 stands for one that isn't given. With a least of 2 and no
// most, 2 and 5 pass but 1 doesn't. When neither is given nothing passes, so a constraint without
// bounds is never met.
bool isWithin(const ServerObject& bounds, const char* least, const char* most, int64_t value) {
    const int64_t from = bounds.integer(least, -1);
    const int64_t to = bounds.integer(most, -1);
    return (from != -1 || to != -1) && (from == -1 || value >= from) && (to == -1 || value <= to);
}

bool isCountMet(const ServerObject& asked, const char* name, Crew crew,
                Values (*valuesOf)(const Character&)) {
    const int64_t id = asked.integer(name, -1);
    return id != -1 && isWithin(asked, "min_count", "max_count", count(crew, valuesOf, id));
}

bool areAttributesMet(const ServerObject& asked, Crew crew) {
    // The field holds either a number or the word "all". For a number the word stays empty and the
    // usual count decides; another word fails.
    const std::string word =
        YAJL_IS_STRING(asked.member("trademark_id")) ? asked.text("trademark_id") : "";
    if (word != "all") {
        return word.empty() && isCountMet(asked, "trademark_id", crew, attributesOf);
    }
    // Each attribute from 1 to 5 needs at least one character. A pair can cover two of them, so
    // three characters may be enough. The bounds of the entry aren't looked at.
    for (int attribute = 1; attribute <= kAttributes; ++attribute) {
        if (count(crew, attributesOf, attribute) == 0) {
            return false;
        }
    }
    return true;
}

struct Kind {
    bool (*isMet)(const ServerObject& asked, Crew crew);
    // Of several entries in the constraints only the first is judged.
    bool onlyFirst = false;
};

const std::map<std::string, Kind> kKinds = {
    {"VoyageQuestMission::Trademark", {areAttributesMet}},
    {"VoyageQuestMission::CharacterType", {[](const ServerObject& asked, Crew crew) {
         return isCountMet(asked, "character_type_id", crew, typesOf);
     }}},
    {"VoyageQuestMission::Character", {[](const ServerObject& asked, Crew crew) {
         const int64_t id = asked.integer("character_group_id", -1);
         return id != -1 && count(crew, groupsOf, id) > 0;
     }}},
    {"VoyageQuestMission::CharacterNum",
     {[](const ServerObject& asked, Crew crew) {
          return isWithin(asked, "min_count", "max_count", std::ssize(crew));
      },
      true}},
    {"VoyageQuestMission::DeckCost",
     {[](const ServerObject& asked, Crew crew) {
          // Adds the cost of each crew entry itself; the members of a pair add nothing of their
          // own.
          const int cost = std::accumulate(
              crew.begin(), crew.end(), 0,
              [](int sum, const Character* character) { return sum + character->cost; });
          return isWithin(asked, "min_cost", "max_cost", cost);
      },
      true}},
};

}  // namespace

bool VoyageMissions::isMet(const std::string& type, const std::string& constraints, Crew crew) {
    const auto kind = kKinds.find(type);
    if (kind == kKinds.end()) {
        return true;  // of the battle, not of the crew
    }
    const JsonTree tree(constraints);
    // The entries point into the tree, so it has to live until the last check is done.
    auto asked = arrayItems(YAJL_IS_ARRAY(tree) ? static_cast<yajl_val>(tree) : nullptr);
    if (asked.empty()) {
        return false;
    }
    if (kind->second.onlyFirst) {
        asked = asked.first(1);
    }
    return std::ranges::all_of(asked, [&](const yajl_val entry) {
        return !YAJL_IS_OBJECT(entry) || kind->second.isMet(ServerObject(entry), crew);
    });
}

bool VoyageMissions::areMet(int questId, int level, Crew crew) {
    using Mission = MstVoyageQuestMissionModel;
    // Levels build on each other: for level 3 the missions of 1, 2 and 3 must all hold. A quest
    // without missions is met by whatever crew.
    const auto missions =
        findRows<Mission>(Mission::QuestId == questId && Mission::Level <= level).all();
    return std::ranges::all_of(missions, [crew](const Mission& mission) {
        return isMet(mission.voyageQuestMissionType, mission.constraintsJson, crew);
    });
}
