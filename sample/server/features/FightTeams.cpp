/*
 * Turns lists of characters into teams and writes them as the JSON for fights, lists of opponents
 * and results. A team comes either from madeUp, with one level for all, or from the player's own
 * deck. Its members' figures are worked out from the character table, their level and the strength
 * of the team. A result first shows the whole team as alive, and markFallen must run on it
 * afterwards to show who fell.
 */
#include "sample/server/features/FightTeams.h"

#include <algorithm>

#include "sample/server/Player.h"
#include "sample/server/Rows.h"

namespace sample {

namespace {

constexpr int64_t kFighters = 5;

Json skill(int64_t id, int64_t interval, const Json& effects) {
    return {{"id", id}, {"level", 1}, {"interval", interval}, {"data_json", {{"data", effects}}}};
}

// One for each attribute.
const Json& skillFor(int64_t attribute) {
    static const Json skills[]{
        skill(9001, 12,
              {{{"effect", {{"type", 1}, {"coefficient", 1.3}}}, {"target", {{"team", "ENEMY"}}}}}),
        skill(9002, 8,
              {{{"effect", {{"type", 22}, {"second", 4}}},
                {"target", {{"team", "ENEMY"}, {"random_count", 2}}}}}),
        skill(9003, 9,
              {{{"effect", {{"type", 7}, {"value", 600}}}, {"target", {{"team", "ALLY"}}}}}),
        skill(9004, 11,
              {{{"effect", {{"type", 51}, {"value", 400}, {"second", 15}}},
                {"target", {{"team", "ALLY"}}}}}),
        skill(9005, 10,
              {{{"effect", {{"type", 11}, {"value", 120}, {"second", 15}}},
                {"target", {{"team", "ALLY"}}}}}),
    };
    // Attributes 1 to 5 take the skills in order; 0 and below count as 1, and 6 begins again with
    // the first.
    return skills[static_cast<size_t>(std::max<int64_t>(attribute, 1) - 1) % std::size(skills)];
}

Json describeMember(const FightTeam::Member& member, int64_t strength) {
    constexpr int64_t kHealthFactor = 3;
    constexpr int64_t kRestorationFactor = 2;
    constexpr int64_t kPerCent = 100;
    const Json& row = masterRow("MstCharacter", "serverId", member.character);
    const int64_t maxLevel = std::max<int64_t>(row.value("maxLevel", 1), 1);
    // Grows evenly between the two columns and is then scaled by strength. From 100 to 500 at
    // level 20 of 50, 400 * 20 / 50 = 160 makes 260, and a strength of 80 leaves 208. Levels
    // beyond maxLevel add nothing, and the result is at least 1. Multiplying before dividing keeps
    // integer division from dropping the growth of low levels.
    const auto figure = [&](const char* least, const char* most) {
        const int64_t low = row.value(least, 10);
        const int64_t grown = (row.value(most, 10) - low) * std::min(member.level, maxLevel);
        return std::max<int64_t>((low + grown / maxLevel) * strength / kPerCent, 1);
    };
    const int64_t attribute = row.value("attributeId", 1);
    // Defense and speed are not read from the row but derived from the character's id, so they are
    // the same in each fight, whatever the level or strength. Id 10 gets 80 + 10 * 1 = 90 and 12 +
    // 70 % 17 = 14.
    return {{"position", member.position},
            {"character_id", member.character},
            {"character_group_id", row.value("groupId", member.character)},
            {"level", member.level},
            {"rarity", row.value("rarity", 3)},
            {"attribute", attribute},
            {"character_type", row.value("characterType", 1)},
            {"health", kHealthFactor * figure("minHealth", "maxHealth")},
            {"attack_damage", figure("minAttackDamage", "maxAttackDamage")},
            {"restoration", kRestorationFactor * figure("minRestoration", "maxRestoration")},
            {"defense", 80 + 10 * (member.character % 9)},
            {"speed", 12 + member.character * 7 % 17},
            {"attack_destination", 1},
            {"combo", 5},
            {"tap_difficulty", "s"},
            {"motion_ssd_prefix", "motion"},
            {"active_skill", skillFor(attribute)}};
}

}  // namespace

FightTeam FightTeam::madeUp(const std::string& name, const std::vector<int64_t>& characters,
                            int64_t level, int64_t strength) {
    FightTeam team{.name = name, .strength = strength};
    for (const int64_t character : characters) {
        // Positions count from 1 in the order given, so a sixth character and those after it wait.
        team.members.push_back({static_cast<int64_t>(team.members.size()) + 1, character, level});
    }
    return team;
}

FightTeam FightTeam::of(const Player& player, const Json& crew) {
    FightTeam team{.name = player.figures.value("nickname", "")};
    for (const Json& member : crew.at("user_pirates_deck_characters")) {
        const Json& id = member.at("user_character_id");
        // An empty place in the deck. The others keep their positions, so gaps may remain.
        if (id.is_null()) {
            continue;
        }
        const Json& character = player.character(id);
        team.members.push_back({member.at("position"), character.at("character_id"),
                                character.value("level", int64_t{1})});
        if (member.value("leader", false)) {
            team.leader = character.at("character_id");
        }
    }
    // Settled before the loop, which itself fills members: asked inside it, the answer would
    // change after the first character and the crew would stay at one.
    const bool isMade = !team.members.empty();
    for (const auto& [id, character] : player.characters()) {
        const int64_t position = std::ssize(team.members) + 1;
        if (!isMade && position <= kFighters) {
            team.members.push_back(
                {position, character.at("character_id"), character.value("level", int64_t{1})});
        }
    }
    return team;
}

Json FightTeam::describe() const {
    Json described = Json::array();
    for (const Member& member : members) {
        described.push_back(describeMember(member, strength));
    }
    Json team = {{"nickname", name},
                 {"achievement", ""},
                 {"battle_start_ranking", ranking},
                 {"deck_characters", described}};
    // A leader of 0 means none. The captain is described at level 1, whatever level the member
    // has, and has a burst in place of the active skill.
    if (leader != 0) {
        constexpr int64_t kNumberOfBurst = 9010;
        Json captain = describeMember({1, leader, 1}, strength);
        captain.erase("active_skill");
        Json burst =
            skill(kNumberOfBurst, 1,
                  {{{"effect", {{"type", 2}, {"value", 500}}}, {"target", {{"team", "ENEMY"}}}}});
        burst["limit"] = 1;
        burst["condition"] = {
            {"data", {{{"trigger", {{"type", 3}, {"value_greater_than_or_equal_to", 8}}}}}}};
        captain["gp_ability"] = {{"level", 1}, {"burst", burst}};
        team["user_pirates_gp_party_leader_character"] = captain;
    }
    return team;
}

Json FightTeam::deck() const {
    Json characters = Json::array();
    for (const Member& member : members) {
        // Here character_type tells the five who fight from those who wait, unlike in
        // describeMember, where it comes from the character's row.
        characters.push_back(
            {{"character_type", member.position <= kFighters ? 1 : 2},
             {"position", member.position},
             {"user_character", {{"character_id", member.character}, {"level", member.level}}}});
    }
    return {{"user_pirates_deck_characters", characters}};
}

Json FightTeam::result() const {
    Json status = Json::array();
    for (const Member& member : members) {
        status.push_back({{"position", member.position},
                          {"character_id", member.character},
                          {"level", member.level},
                          {"dead", false}});
    }
    return {{"nickname", name},
            {"before_ranking", ranking},
            {"after_ranking", ranking},
            {"deck_characters_status", status}};
}

// An empty list holds nothing, so the answer is then false.
bool holds(const Json& list, int64_t value) {
    return std::ranges::any_of(list, [value](const Json& each) { return each == value; });
}

// Sets each flag anew, so an empty list shows all as alive. Members are matched by character id
// and not by position, so two with the same character fall together.
void markFallen(Json& result, const Json& characters) {
    for (Json& member : result["deck_characters_status"]) {
        member["dead"] = holds(characters, member.at("character_id"));
    }
}

// stageKey is the name of the field under which the stage goes out, so kinds of fights can differ
// in it. started_at is the same number for each fight.
Json describeFight(const FightTeam& own, const FightTeam& other, const std::string& stageKey,
                   const Json& stage) {
    constexpr int64_t kSeed = 7;
    return {{"started_at", kSeed},
            {stageKey, stage},
            {"ally", own.describe()},
            {"enemy", other.describe()}};
}

}  // namespace sample
