/*
 * Builds the two sides of a battle as JSON for the game: allies from a player's crew or a quest's
 * lent deck, and enemies from a table. Both sides go through placeOf, which turns column and row
 * into coordinates, and figureOf, which adds what the master data say of the character. The
 * functions for allies differ mainly in how they map crew slots to a "place", from which the
 * column is place % 2 + 1 and the row place / 2 + 1.
 */
#include "sample/server/features/Battles.h"

#include <fstream>

#include "sample/server/Player.h"
#include "sample/server/Rows.h"

namespace sample {

namespace {

constexpr int64_t kRows = 3;
constexpr int64_t kFirstEnemy = 101;

// What an active skill does, by the character's id; what it is called stands in the master data.
const Json& skillEffects(int64_t character) {
    static const Json skills = Json::parse(std::ifstream("sample/server/skills.json"));
    static const Json none = Json::array();
    const auto found = skills.find(std::to_string(character));
    return found == skills.end() ? none : *found;
}

// Where somebody stands: column 1 is the front, three rows each. The rows lie aslant, so that
// nobody hides whoever is behind him.
Json placeOf(int64_t column, int64_t row, bool isEnemy) {
    // Each row lies 14 further left and 54 less in y than the one before: column 1 gives an ally
    // (119, 328), (105, 274) and (91, 220). Enemies are mirrored within a width of 320, so 119
    // becomes 201.
    const int64_t x = (column == 1 ? 105 : 55) + 14 * (2 - row);
    return {{"column", column},
            {"row", row},
            {"x", isEnemy ? 320 - x : x},
            {"y", 382 - 54 * row},
            {"scale", 1},
            // All look to the right by themselves.
            {"reverse", isEnemy}};
}

// What the master data say of a character, the same on both sides.
Json figureOf(int64_t character) {
    const Json& row = masterRow("MstCharacter", "serverId", character);
    return {{"character_id", character},
            {"gender", row.value("sex", 1)},
            {"rarity", row.value("rarity", 1)},
            {"cost", row.value("cost", 1)},
            {"attribute", row.value("attributeId", 1)},
            {"character_type", row.value("characterType", 1)},
            {"unit_size", row.value("unitSize", 1)},
            {"movement_speed", row.value("movementSpeed", 20)},
            {"combo", std::max(1, row.value("comboNum", 1))},
            {"tap_difficulty", "s"},
            {"motion_ssd_prefix", "motion"},
            {"attack_destination", 1},
            {"hit_sounds", Json::array()}};
}

Json makeAlly(const Json& character, int64_t column, int64_t row) {
    const int64_t id = character.at("character_id");
    const Json& master = masterRow("MstCharacter", "serverId", id);
    Json ally = placeOf(column, row, false);
    ally.update(figureOf(id));
    ally.update({{"unique_id", character.at("id")},
                 {"level", character.value("level", 1)},
                 {"health", character.value("stamina", 0)},
                 {"attack_damage", character.value("attack", 0)},
                 {"restoration", character.value("healing", 0)}});
    // A character whose ability has no row gets neither of the two ability keys.
    const Json& ability = masterRow("MstAbility", "serverId", master.value("abilityId", 0));
    if (!ability.empty()) {
        ally["ability_id"] = ability.at("serverId");
        ally["ability"] = {{"interval", ability.at("turn")},
                           {"start_at", 0},
                           {"level", character.value("skill_level", 1)},
                           {"conditions", Json::array()},
                           {"effects", skillEffects(id)}};
    }
    // Captains strengthen those of their own attribute; a new player's hero strengthens everybody.
    constexpr int64_t kForEverybody = 23;
    const int64_t leaderSkill = master.value("leaderSkillId", int64_t{0});
    const Json attributes =
        leaderSkill == kForEverybody ? Json{1, 2, 3, 4, 5} : Json{master.value("attributeId", 1)};
    ally["leader_skill_id"] = leaderSkill;
    // Row 1 holds places 0 and 1, so the captain and the helper, or both leaders of a crew for
    // two, have an active leader skill.
    ally["leader_skill_active"] = row == 1;
    ally["leader_skill"] = {
        {"conditions", Json::array()},
        {"effects", {{{"type", 1}, {"coefficient", 1.5}, {"trademarks", attributes}}}}};
    return ally;
}

}  // namespace

Json makeAlliesForTwo(const Player& player, int64_t deckPosition) {
    const std::vector<int64_t> crew = player.crew(deckPosition);
    Json allies = Json::array();
    // Whoever leads both stands in front of the captain, the others behind them by twos.
    for (size_t slot = 0; slot < crew.size(); ++slot) {
        // Slots 0 and 1 swap: slot 0 stands at place 1, which is column 2, and slot 1 at place 0,
        // which is column 1. From slot 2 on, slot and place are equal, so slot 3 stands in column
        // 2 of row 2.
        const auto place = static_cast<int64_t>(slot < 2 ? 1 - slot : slot);
        if (crew[slot] != 0) {
            allies.push_back(makeAlly(player.character(crew[slot]), place % 2 + 1, place / 2 + 1));
        }
    }
    return allies;
}

Json makeAllies(const Player& player, int64_t deckPosition, const Player* helper) {
    const std::vector<int64_t> crew = player.crew(deckPosition);
    Json allies = Json::array();
    // The captain stands in front, the helper behind him, then the others by twos.
    for (int64_t place = 0; place < 2 * kRows; ++place) {
        const int64_t column = place % 2 + 1;
        const int64_t row = place / 2 + 1;
        if (place == 1) {
            if (helper) {
                // The helper is the first of the helping player's crew 0. His unique_id is set to
                // 0 afterwards, as the id from makeAlly belongs to the other player's list.
                allies.push_back(makeAlly(helper->character(helper->crew(0).front()), column, row));
                allies.back()["unique_id"] = 0;
                allies.back()["fellow"] = true;
            }
            // Place 1 stays free without a helper; nobody moves up.
            continue;
        }
        // Place 1 belongs to the helper, so from place 2 on the slot is one behind: place 2 takes
        // slot 1 and place 5 takes slot 4.
        const size_t slot = place == 0 ? 0 : place - 1;
        if (slot < crew.size() && crew[slot] != 0) {
            allies.push_back(makeAlly(player.character(crew[slot]), column, row));
        }
    }
    return allies;
}

Json makeLentAllies(int64_t quest) {
    constexpr int64_t kHelper = 6;
    Json allies = Json::array();
    const Json& crew = masterRow("MstTrialDeck", "questId", quest);
    for (const Json& row : masterRows("MstTrialCharacter")) {
        // For a quest without a lent deck the row is empty, so every character is skipped and the
        // list stays empty.
        if (crew.empty() || row.at("trialDeckId") != crew.at("serverId")) {
            continue;
        }
        const int64_t position = row.at("position");
        // As in a crew of the player's own.
        const int64_t place = position == kHelper ? 1 : position == 1 ? 0 : position;
        Json character = startValues(row.at("characterId"));
        // Lent characters are not in the player's list, so they all get 0, which makeAlly copies
        // into unique_id.
        character["id"] = 0;
        allies.push_back(makeAlly(character, place % 2 + 1, place / 2 + 1));
        allies.back()["fellow"] = position == kHelper;
    }
    return allies;
}

// What an enemy does before the player may act.
Json makeOpening(const Json& effect) {
    constexpr int kPreemptive = 1;
    constexpr int kSkill = 2;
    return {
        {"trigger", {{"type", kPreemptive}}},
        {"count", 1},
        {"acts", Json::array({{{"behavior_type", kSkill}, {"effects", Json::array({effect})}}})}};
}

// Groups the quest's rows into waves. A new wave begins where the number differs from the last
// one, so the rows of a wave have to stand together in the table.
Json makeEnemies(int64_t quest) {
    Json waves = Json::array();
    int64_t count = 0;
    for (const Json& row : rowsOf("sample/server/enemies.tsv")) {
        if (row.at("quest") != quest) {
            continue;
        }
        const int64_t wave = row.at("wave");
        if (waves.empty() || waves.back().at("wave") != wave) {
            waves.push_back({{"wave", wave}, {"is_boss", false}, {"characters", Json::array()}});
        }
        Json& characters = waves.back()["characters"];
        const auto place = static_cast<int64_t>(characters.size());
        // By turns in front and behind: enemies are broad.
        const int64_t depth = place % kRows;
        // Six enemies fill all six spots: places 0 to 2 take columns 1, 2, 1 in rows 1 to 3, and
        // places 3 to 5 take columns 2, 1, 2. A seventh would get the spot of the first.
        Json enemy = placeOf((place / kRows + depth) % 2 + 1, depth + 1, true);
        enemy.update(figureOf(row.at("character")));
        // The count goes on from wave to wave, so 101, 102 and so on stay unique in the whole
        // battle.
        enemy.update(
            {{"unique_id", kFirstEnemy + count++},
             {"level", 1},
             {"health", row.at("health")},
             {"attack_damage", row.at("attack")},
             {"defense", row.at("defense")},
             {"ai", {{"attack_interval", row.at("interval")}, {"start_at", row.at("interval")}}}});
        // This column is optional and holds the effect as JSON text.
        if (const auto opening = row.find("opening"); opening != row.end()) {
            enemy["ai"]["behaviors"] =
                Json::array({makeOpening(Json::parse(opening->get<std::string>()))});
        }
        characters.push_back(enemy);
        if (row.at("boss") == 1) {
            waves.back()["is_boss"] = true;
        }
    }
    return waves;
}

}  // namespace sample
