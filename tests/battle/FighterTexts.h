#pragma once

#include <string>

#include "tests/kit/QuestFight.h"

// What tests put into the description of a fighter, as the server gives it. Members end with a
// comma, and those that come first hold.
namespace Quest {

// One of a battle that is seen. He strikes once in nine turns.
inline std::string fighter(int id, int column, int row, int x, const std::string& more = {}) {
    return "{" + more + R"("unique_id":)" + std::to_string(id) + R"(,"character_id":)" +
           std::to_string(id > 9 ? 2 : 1) + R"(,"column":)" + std::to_string(column) +
           R"(,"row":)" + std::to_string(row) + R"(,"x":)" + std::to_string(x) + R"(,"y":)" +
           std::to_string(330 - row * 40) +
           R"(,"health":1000,"attack_damage":60,"scale":1,"level":1,"attribute":1,)"
           R"("character_type":1,"unit_size":1,"combo":1,"movement_speed":20,)"
           R"("tap_difficulty":"s","motion_ssd_prefix":"motion","attack_destination":1,)"
           R"("ai":{"attack_interval":9,"start_at":9}})";
}

inline const std::string kLong = R"("health":1000000,)";
inline const std::string kStrikesEachTurn = R"("ai":{"attack_interval":1,"start_at":1},)";

inline std::string captainWith(const std::string& effects, const std::string& conditions = "") {
    return R"("leader_skill_active":true,"leader_skill":{"effects":[)" + effects +
           R"(],"conditions":[)" + conditions + "]},";
}

inline std::string captain(const std::string& effects, const std::string& conditions = "") {
    return R"("health":3000,)" + captainWith(effects, conditions);
}

inline std::string skill(const std::string& effects, int turnsLeft = 0,
                         const std::string& more = "") {
    return R"("ability_id":1,"ability":{"interval":9,"start_at":)" + std::to_string(turnsLeft) +
           R"(,"effects":[)" + effects + "]" + more + "},";
}

// Makes a toy of the first one.
inline const std::string kMakesToy =
    skill(R"({"type":167,"turn":3,"positions":"[1,1]","attack":700},
             {"type":2,"value":1,"location":"single"})");

// ---- enemies ----

// What he does as he falls.
inline std::string leaves(const std::string& effects) {
    return R"("ai":{"attack_interval":99,"start_at":99,"dying_effects":[)" + effects + "]},";
}

// What he does each time that something happens: a skill of his own.
inline std::string answer(const std::string& trigger, const std::string& effects,
                          const std::string& more = {}, int times = -1) {
    return R"({"trigger":{)" + trigger + R"(},"count":)" + std::to_string(times) +
           R"(,"acts":[{"behavior_type":2,"effects":[)" + effects + "]}]" + more + "}";
}

// An effect that strikes the party.
inline std::string blow(int damage) {
    return R"({"type":2,"location":"all","value":)" + std::to_string(damage) + "}";
}

inline std::string behaves(const std::string& behaviours, int interval = 99) {
    const std::string turns = std::to_string(interval);
    return R"("ai":{"attack_interval":)" + turns + R"(,"start_at":)" + turns + R"(,"behaviors":[)" +
           behaviours + "]},";
}

// Somebody who lives long and behaves like that.
inline std::string enemy(int id, const std::string& behaviours, int interval = 99) {
    return fighterText(id, kLong + behaves(behaviours, interval));
}

}  // namespace Quest
