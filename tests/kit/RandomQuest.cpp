/*
 * Writes a quest's answer as JSON text out of random numbers. randomQuest joins the cooperations,
 * the allies, one to three waves of enemies, the slot rates and sometimes a ship. Allies get their
 * skills from randomPowers, and nearly all skills take their contents from effects. One Dice is
 * handed down through all functions, so adding, dropping or moving a roll changes everything that
 * is written after it. Most helpers return mere pieces, without the brackets around them or with a
 * comma at one end, and rely on the caller to fit them in.
 */
#include "tests/kit/RandomQuest.h"

#include <sstream>

#include "framework/json/JsonText.h"

namespace Quest {
namespace {

using rizud::alt_json::JsonMember;

// What a skill does: of any type, with the words that most of them read. Some hold the effects of
// another one, as a text.
std::string effects(Dice& dice, bool areInner = false) {
    // Changes of form, which would be rare else.
    constexpr int kForms[]{100, 124, 131, 134, 144, 167};
    std::ostringstream text;
    const int count = dice.roll(1, 3);
    for (int i = 0; i < count; ++i) {
        // A form comes up in about 2 percent of the effects, 1/60 from its own list and 0.9/285
        // from the common range, instead of in 0.35 percent.
        text << (i ? "," : "") << R"({"type":)"
             << (dice.happens(10) ? kForms[dice.roll(0, 5)] : dice.roll(1, 285)) << R"(,"turn":)"
             << dice.roll(0, 4);
        if (dice.happens(80)) {
            // Tenths from 0 to 3: a roll of 7 is written as 0.7.
            text << R"(,"coefficient":)" << dice.roll(0, 30) / 10.0 << R"(,"value":)"
                 << dice.roll(0, 900) << R"(,"count":)" << dice.roll(0, 4);
        }
        if (dice.happens(40)) {
            text << R"(,"from":[1,2,95],"to":[2,200],"slots":[1,95],"rates":[30,20],"rate":0.5,)"
                 << R"("badstates":[14,7],"goodstates":[5,8],"reduce_hp_percent":0.2,)"
                 << R"("remain_hp_percent":0.5,"percent_coefficient":0.3)";
        }
        if (dice.happens(40)) {
            constexpr const char* kPlaces[] = {"single", "front", "back", "random", "self"};
            text << R"(,"location":")" << kPlaces[dice.roll(0, 4)] << '"';
        }
        if (dice.happens(10)) {
            text << R"(,"select":)" << dice.roll(1, 2);
        }
        if (dice.happens(20)) {
            text << R"(,"trademarks":[1,2,3])";
        }
        // The inner call passes true, so a list within a list holds no further one and the nesting
        // ends after one level.
        if (!areInner && dice.happens(30)) {
            // As often as all others: most skills within skills stand there.
            constexpr const char* kLists[] = {
                "effects1",    "effects2",      "abnormal_effects",   "start_effects",
                "end_effects", "after_effects", "obliterate_effects", "disadvantage_effects"};
            // Of the nested lists half are called "effects", and each of the eight other names
            // gets a sixteenth.
            const char* const name = dice.happens(50) ? "effects" : kLists[dice.roll(0, 7)];
            text << "," << JsonMember(name, "[" + effects(dice, true) + "]").text;
        }
        text << "}";
    }
    return text.str();
}

std::string behaviours(Dice& dice) {
    std::ostringstream text;
    const int count = dice.happens(50) ? dice.roll(1, 3) : 0;
    for (int i = 0; i < count; ++i) {
        // A number that stands twice is drawn twice as often: trigger 0 has two chances in six.
        // The rolls below have the last index written out, so they must change along with the
        // lists.
        constexpr int kTriggers[] = {0, 0, 1, 3, 4, 5};
        // All but redirects.
        constexpr int kActs[] = {1, 2, 2, 2, 3, 4, 5, 6, 8};
        // Act 2 fills three of nine places, so a third of the acts come with effects, which are
        // written for this act alone.
        const int act = kActs[dice.roll(0, 8)];
        text << (i ? "," : "") << R"({"trigger":{"type":)" << kTriggers[dice.roll(0, 5)]
             << R"(,"trigger_skill_type":[1,2,8]},"conditions":[],"count":)" << dice.roll(1, 3)
             << R"(,"act_finish":)" << (dice.happens(30) ? "true" : "false")
             << R"(,"acts":[{"behavior_type":)" << act << R"(,"coefficient":1.5)"
             << (act == 2 ? R"(,"effects":[)" + effects(dice) + "]" : "") << "}]}";
    }
    return text.str();
}

// A skill that works by itself, with the words that most of them read.
std::string passive(Dice& dice, int lastType) {
    // Types are drawn from 1 to lastType, which the caller sets for each kind of skill. The result
    // is a whole object, not a piece like that of effects.
    std::ostringstream text;
    const auto share = [&dice] { return dice.roll(0, 20) / 10.0; };
    // What captains do by themselves.
    constexpr int kActions[]{48, 52, 53, 55, 64, 89};
    text << R"({"effects":[)";
    const int count = dice.roll(1, 3);
    for (int i = 0; i < count; ++i) {
        // Only leader skills and the ship, which pass 112, get here; for all others the dice
        // aren't even rolled. The listed actions lie within 1 to 112 anyway and are just made more
        // frequent.
        const bool isAction = lastType > 100 && dice.happens(40);
        text << (i ? "," : "") << R"({"type":)"
             << (isAction ? kActions[dice.roll(0, 5)] : dice.roll(1, lastType))
             << R"(,"stealth_turn":1,"combine_turn":2)";
        if (dice.happens(80)) {
            text << R"(,"coefficient":)" << share();
        }
        if (dice.happens(50)) {
            text << R"(,"value":)" << dice.roll(0, 300) << R"(,"turn":)" << dice.roll(0, 3);
        }
        if (dice.happens(50)) {
            text << R"(,"rate":)" << share() << R"(,"count":)" << dice.roll(0, 5)
                 << R"(,"rates":[1,1.2,1.5,2,2.5,3],"values":[1,2,3,4,5,6],"from":[1,2,95],)"
                 << R"("to":[101],"slots":[1,2,95],"tap_timing":)" << dice.roll(0, 9)
                 << R"(,"badstates":[5,7,14],"target_abnormal_types":[1,5,7,13],"wave_count":)"
                 << dice.roll(0, 2) << R"(,"skill_type":)" << dice.roll(1, 200)
                 << R"(,"cooling_turn":1,"max_gear_count":2,)"
                 << R"("max_renko_count":2,"reduce_hp_percent":0.1,"character_types":[1,2,3])";
        }
        if (dice.happens(40)) {
            // Four in five are called "effects". The flag keeps these lists from holding lists of
            // their own.
            const char* const name = dice.happens(80) ? "effects" : "replace_effect";
            text << "," << JsonMember(name, "[" + effects(dice, true) + "]").text
                 << R"(,"condition_type":)" << dice.roll(0, 4);
        }
        if (dice.happens(30)) {
            text << R"(,"trademarks":[1,3],"greater_than":0.3)";
        }
        text << "}";
    }
    text << R"(],"conditions":[)";
    // Six in ten skills keep an empty list of conditions.
    if (dice.happens(40)) {
        text << R"({"type":)" << dice.roll(1, 39)
             << R"(,"greater_than":0.2,"turn":1,"min":1,"max":6,"trademarks":[1]})";
    }
    text << "]}";
    return text.str();
}

std::string passives(Dice& dice, bool isCaptain) {
    // The number is the highest type that may be drawn for the skill.
    constexpr struct {
        const char* name;
        int lastType;
    } kSkills[]{{"leader_skill", 112},     {"member_skill_1", 29},    {"member_skill_2", 29},
                {"potential_skill_1", 23}, {"potential_skill_2", 23}, {"potential_skill_3", 23}};
    std::ostringstream text;
    text << R"(,"leader_skill_active":)" << (isCaptain ? "true" : "false")
         << R"(,"member_skill_active":true)";
    for (const auto& [name, lastType] : kSkills) {
        // Rolled for everyone, so somebody who is no captain may have a leader skill as well; only
        // leader_skill_active tells them apart.
        if (dice.happens(50)) {
            text << ",\"" << name << "\":" << passive(dice, lastType);
        }
    }
    if (dice.happens(30)) {
        text << R"(,"support_character":{"unique_id":50,"character_id":50,"attack_damage":100,)"
             << R"("health":100,"support_skill":)" << passive(dice, 10) << "}";
    }
    return text.str();
}

// What only some characters can, mostly without conditions: all kinds are to come up.
std::string specials(Dice& dice) {
    constexpr const char* kSkills[]{
        "last_tap_skill", "super_cooperation",      "rush_attack",
        "versus_skill",   "exceed_trademark_skill", "exceed_character_type_skill",
        "change_skill",   "super_cooperation_boost"};
    // The empty text leaves an empty list of conditions, which one roll in three picks.
    constexpr const char* kConditions[]{
        "", R"({"type":1,"value":5})",
        R"({"type":6,"trademarks":[1,2,3],"target_self":1,"min":2})"};
    std::ostringstream text;
    for (const char* const name : kSkills) {
        // Each of the eight comes up in a quarter of the cases, which makes two per character on
        // average.
        if (!dice.happens(25)) {
            continue;
        }
        text << ",\"" << name << R"(":{"name":"Special","level":1,"config":[{"tap_count":)"
             << dice.roll(0, 4) << R"(,"consumed_hp_value":)" << dice.roll(0, 200)
             << R"(,"start_message":"Go","gauge_max":5}],"conditions":[)"
             << kConditions[dice.roll(0, 2)] << R"(],"effects":[)" << effects(dice);
        // The leading comma is right because effects always writes at least one entry before it.
        if (dice.happens(50)) {
            // Their own effects, which other skills don't have.
            text << R"(,{"type":)" << dice.roll(1, 12) << R"(,"coefficient":1.5,"value":40})";
        }
        text << "]}";
    }
    text << R"(,"change_skill_active":true)";
    return text.str();
}

std::string cooperations(Dice& dice) {
    std::ostringstream text;
    text << R"("cooperations":[)";
    if (dice.happens(40)) {
        // At most 5, so that the second member is at most 6, the highest id among the allies. In a
        // smaller party one or both may be missing.
        const int first = dice.roll(1, 5);
        text << R"({"id":1,"name":"Together","member":[)" << first << "," << first + 1
             << R"(],"conditions":[],"effects":[)" << effects(dice) << "]}";
    }
    // The comma is always written, as the allies follow directly in randomQuest.
    text << "],";
    return text.str();
}

std::string party(Dice& dice, bool isAllies) {
    std::ostringstream text;
    // Never more than six, since there are only six characters of each side. A full party comes up
    // in about 42 percent: 0.3 + 0.7 / 6.
    const int count = dice.happens(30) ? 6 : dice.roll(1, 6);
    for (int i = 0; i < count; ++i) {
        // Three rows to a column: the fifth, with i = 4, stands in column 2, row 2, at y = 290.
        const int row = i % 3 + 1;
        // Allies have 1 to 6 and enemies 11 to 16, so nobody shares an id with an opponent. Each
        // wave starts again at 11.
        const int id = (isAllies ? 1 : 11) + i;
        text << (i ? "," : "") << R"({"unique_id":)" << id << R"(,"character_id":)"
             << (isAllies ? kFirstAlly : kFirstEnemy) + i << R"(,"motion_ssd_prefix":"motion")"
             << R"(,"column":)" << i / 3 + 1 << R"(,"row":)" << row << R"(,"x":)"
             << (isAllies ? 90 : 230) << R"(,"y":)" << 230 + 30 * row << R"(,"attribute":)"
             << dice.roll(1, 5) << R"(,"character_type":)" << dice.roll(1, 8) << R"(,"health":)"
             << (isAllies ? dice.roll(300, 3000) : dice.roll(1, 9000)) << R"(,"attack_damage":)"
             << (isAllies ? dice.roll(1, 1500) : dice.roll(1, 900)) << R"(,"defense":)"
             << dice.roll(0, 300) << R"(,"scale":1,"movement_speed":20,"ai":{"attack_interval":)"
             << dice.roll(1, 4) << R"(,"start_at":)" << dice.roll(0, 4) << R"(,"behaviors":[)"
             << (isAllies ? "" : behaviours(dice)) << "]}";
        if (!isAllies && dice.happens(20)) {
            text << R"(,"initial_ability":{"effects":[)" << effects(dice) << "]}";
        }
        if (isAllies) {
            // Row 1 makes a captain, which is true of i = 0 and of i = 3; a party of four or more
            // thus has two.
            text << randomPowers(dice, row == 1);
        }
        text << "}";
    }
    return text.str();
}

}  // namespace

std::string randomPowers(Dice& dice, bool isCaptain) {
    // The text starts with a comma and has to follow another member of an open record. Operands of
    // << are evaluated from left to right since C++17, so the rolls keep their order and one seed
    // gives one text.
    std::ostringstream text;
    text << R"(,"ability_id":1,"ability":{"start_at":0,"is_action_skill":)"
         << (dice.happens(20) ? "true" : "false") << R"(,"conditions":[],"interval":)"
         << dice.roll(1, 5) << R"(,"effects":[)" << effects(dice) << "]}"
         << passives(dice, isCaptain) << specials(dice);
    return text.str();
}

std::string randomQuest(Dice& dice) {
    std::ostringstream text;
    text << "{" << cooperations(dice) << R"("allies":[)" << party(dice, true) << R"(],"enemies":[)";
    const int waves = dice.roll(1, 3);
    for (int i = 0; i < waves; ++i) {
        text << (i ? "," : "") << R"({"characters":[)" << party(dice, false) << "]}";
    }
    text << R"(],"chance_slot_rate":[)";
    // The comma below depends on the slot's number and not on its place, so 0 must stay the first
    // and stand here only once.
    constexpr int kSlots[] = {0, 1, 2, 3, 4, 5, 90, 93, 95, 96, 99};
    for (const int slot : kSlots) {
        text << (slot ? "," : "") << R"({"type":)" << slot << R"(,"frequency":)" << dice.roll(0, 9)
             << "}";
    }
    text << "]";
    if (dice.happens(30)) {
        text << R"(,"ship":{"skill":)" << passive(dice, 112) << "}";
    }
    text << "}";
    return text.str();
}

}  // namespace Quest
