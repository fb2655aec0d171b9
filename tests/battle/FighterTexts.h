#pragma once

#include <string>

// What tests put into the description of a fighter.
namespace Quest {

inline const std::string kLong = R"("health":1000000,)";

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

}  // namespace Quest
