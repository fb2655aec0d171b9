/*
 * Writes the result of a fight as the JSON text that reports it to the server. Fighters, captains
 * and logs are each written to a text of their own, and getReport() puts these together. Such
 * finished texts have to go in through JsonMember::json, unlike plain values. The kind of fight
 * decides whether captains, skipping and a score are really filled in.
 */
#include "data/arena/FightReport.h"

#include "framework/json/JsonText.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::writeIds;

namespace {

// By the number of each value that rises and falls in a fight.
constexpr struct {
    const char* key;
    // Index into the log's strongest values: "attack_buff" is read from strongest[1],
    // "health_buff" from strongest[3]. The indexes don't follow the order of this table and leave
    // gaps, so a new row needs the number that the log uses.
    size_t raise;
} kRaises[]{{"health_buff", 3},    {"attack_buff", 1}, {"regeneration_buff", 2},
            {"armor_buff", 4},     {"speed_buff", 5},  {"skill_accumulate_buff", 12},
            {"knockback_buff", 6}, {"guard_buff", 9},  {"critical_buff", 10},
            {"miss_buff", 7}};

std::string writeFighter(const FighterReport& fighter) {
    std::vector<JsonMember> members{{"character_id", fighter.characterId}};
    for (const auto& [key, raise] : kRaises) {
        members.emplace_back(key, fighter.log.strongest[raise]);
    }
    members.insert(members.end(), {{"base_health", fighter.health},
                                   {"base_attack", fighter.attack},
                                   {"base_regeneration", fighter.restoration},
                                   {"base_armor", fighter.armour},
                                   {"base_speed", fighter.speed}});
    // An interval of 0 means that there is none, and is written as null instead of a number.
    members.push_back(fighter.skillInterval
                          ? JsonMember("base_skill_interval", fighter.skillInterval)
                          : JsonMember::json("base_skill_interval", "null"));
    return jsonObject(members);
}

std::string writeFighters(const FightResult::Side& side) {
    std::vector<std::string> fighters;
    for (const FighterReport& fighter : side.fighters) {
        fighters.push_back(writeFighter(fighter));
    }
    return jsonArray(fighters);
}

std::string writeCaptain(const FighterLog& log) {
    // What he gets by skills isn't reported.
    std::vector<JsonMember> members{{"limit", log.usesLeft}};
    for (const FighterCountRow& row : FighterLog::rows()) {
        // Rows without a key are skipped, and so are counts that come after EnemySkills. The order
        // of FighterCount therefore matters: a count placed before that one is reported as soon as
        // its row has a key.
        if (row.key && row.count <= FighterCount::EnemySkills) {
            members.emplace_back(row.key, log[row.count]);
        }
    }
    members.push_back(JsonMember::json("burst_activation_timings", writeIds(log.skillTicks)));
    return jsonObject(members);
}

// Only a grand party reports real captains. For other fights, or a side without one, the captain's
// objects are still written, but with the character id -1; outside a grand party the rest of them
// holds default values.
FighterReport captainOf(const FightResult::Side& side, FightType type) {
    constexpr int kNobody = -1;
    FighterReport captain = type == FightType::GrandParty ? side.captain : FighterReport();
    if (captain.characterId == 0) {
        captain.characterId = kNobody;
    }
    return captain;
}

}  // namespace

std::string getReport(const FightResult& result, FightType type, bool wasSkipped) {
    const FighterReport own = captainOf(result.own, type);
    const FighterReport other = captainOf(result.other, type);
    // The logs of both captains share one object, apart from the captains' own figures, which are
    // written like those of any fighter.
    const std::string captains =
        jsonObject({JsonMember::json("ally_leader_battle_log", writeCaptain(own.log)),
                    JsonMember::json("enemy_leader_battle_log", writeCaptain(other.log))});
    // The result is 1 for a win and 2 for a defeat, the same numbers that the reply to the report
    // is checked for. Skipping is reported for a grand party alone; elsewhere it is false even if
    // the fight was skipped.
    std::vector<JsonMember> members{
        {"user_zurovez_eraro_battle_id", result.battleId},
        {"result_type", result.isWon ? 1 : 2},
        JsonMember::json("ally_dead_character_ids", writeIds(result.own.fallenCharacterIds)),
        JsonMember::json("enemy_dead_character_ids", writeIds(result.other.fallenCharacterIds)),
        JsonMember::json("ally_characters", writeFighters(result.own)),
        JsonMember::json("enemy_characters", writeFighters(result.other)),
        JsonMember::json("ally_leader_character", writeFighter(own)),
        JsonMember::json("enemy_leader_character", writeFighter(other)),
        JsonMember::json("burst_gauge_json", captains),
        {"skip", type == FightType::GrandParty && wasSkipped}};
    // Only the event counts a score, so other fights leave the key out altogether.
    if (type == FightType::Event) {
        members.push_back(JsonMember::json("assault_rumble_score",
                                           jsonObject({{"damage", result.damage},
                                                       {"stamina", result.healthLeft},
                                                       {"remaining_time", result.secondsLeft}})));
    }
    return jsonObject(members);
}
