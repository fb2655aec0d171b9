#pragma once

#include <map>
#include <string>

#include "scenes/questresult/FinishedQuest.h"

inline FinishedQuest finishedQuest(int areaId, int questId) {
    FinishedQuest quest;
    quest.areaId = areaId;
    quest.questId = questId;
    quest.userQuestId = 9;
    return quest;
}

// What the server says when a quest is won. The player rises by a level. Of the members that every
// reply has some are null unless they are given in "others".
inline std::string finishText(const std::string& members,
                              const std::map<std::string, std::string>& others = {}) {
    const auto state = [](int level, int exp, int maxExp) {
        return R"({"level":)" + std::to_string(level) + R"(,"exp":)" + std::to_string(exp) +
               R"(,"min_exp":)" + std::to_string(level * 100) + R"(,"max_exp":)" +
               std::to_string(maxExp) + R"(,"max_stamina":)" + std::to_string(50 + level) +
               R"(,"max_deck_cost":40,"max_fellow":20,"max_character_total":50,"current_money":1300,"dpoint":25,"current_bounty":"9000"})";
    };
    // A name that stands there twice may be read either time.
    const bool hasDrops = members.find("\"quest_drops\"") != std::string::npos;
    std::string text =
        R"({"user":[)" + state(1, 150, 199) + "," + state(1, 150, 199) + "," + state(2, 230, 299) +
        "]," + members +
        R"("user_fellow_ranks":null,"fellow_rank_data":null,"last_bounty":"9000",)"
        R"("area_clear_bonuses":null,"user_characters":null,)" +
        (hasDrops ? "" : R"("quest_drops":null,)") +
        R"("increased_quest_drops":[],"result_leader_skill_effects":null,)"
        R"("bonus_drop_effects":null,"quest_clear_bonuses":null,)"
        R"("colosseum_quest_bonuses":null,"fellow_rank_bonuses":null,)"
        R"("friend":{"user_id":5,"nickname":"助っ人","achievement":"海の男","level":30,)"
        R"("bounty":"12000","user_character":{"id":8,"character_id":1,"level":5}},)"
        R"("quest_support_point":1,)"
        R"("user_achievements":null,"bounty_user_achievements":null,"errand_bonuses":null,)"
        R"("user_errands":null,"voyage":null,"trail":null,"coop_quest_reward":null})";
    for (const auto& [name, value] : others) {
        const std::string nothing = "\"" + name + "\":null";
        text.replace(text.find(nothing), nothing.size(), "\"" + name + "\":" + value);
    }
    return text;
}
