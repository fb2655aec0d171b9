/*
 * Carries out what makes characters better: power-ups, plus points, evolution, cells, proficiency,
 * the arena's ability and pencils. Whatever has a cost is gathered in a Price, which pay() checks
 * and takes before the character is stored, so a refusal leaves him as he was. A power-up takes
 * several requests: start() notes a transaction, execute() or addPlusPoints() carries it out once,
 * close() notes what may still be chosen, and finish() applies the choice. These transactions lie
 * in the player's notes under "growth", by their ids.
 */
#include "sample/server/features/Growth.h"

#include "data/character/PlusPrices.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kOpen = "growth";
constexpr const char* kCoins = "current_money";
constexpr std::array kStatuses{"stamina", "attack", "healing"};

const Json& kindOf(const Json& character) {
    return masterRow("MstCharacter", "serverId", character.at("character_id"));
}

// ---- prices -------------------------------------------------------------------------------------

// All that something costs: whoever lacks any of it pays nothing.
struct Price {
    int64_t coins = 0;
    std::map<int64_t, int64_t> units;  // by the characters' own ids
    std::map<int64_t, int64_t> items;
};

// Checks everything first and takes only afterwards, so a refusal can't leave a price half paid.
// New kinds of cost need their check above the first payment too.
void pay(Player& player, const Price& price) {
    for (const auto& [id, count] : price.units) {
        if (player.character(id).value("quantity", 1) < count) {
            throw Refusal{404, "not so many of them"};
        }
    }
    if (player.figure(kCoins) < price.coins) {
        throw Refusal{400, "not enough coins"};
    }
    for (const auto& [id, count] : price.items) {
        // Counts may come straight from a request, as in drink(), and one below zero would
        // otherwise pass the comparison with what he has.
        if (count < 0 || player.itemCount(id) < count) {
            throw Refusal{400, "not enough items"};
        }
    }
    player.pay(kCoins, price.coins);
    for (const auto& [id, count] : price.items) {
        player.payItem(id, count);
    }
    for (const auto& [id, count] : price.units) {
        // One entry can stand for several units. Of 5 units, using 2 leaves an entry of 3, while
        // using all 5 removes the entry itself.
        const int64_t left = player.character(id).value("quantity", 1) - count;
        if (left > 0) {
            player.changeCharacter(id, {{"quantity", left}});
        } else {
            player.takeCharacter(id);
        }
    }
}

// ---- power-ups ----------------------------------------------------------------------------------

struct Material {
    // A copy, because pay() may remove the character while his values are still needed to work out
    // the gains.
    Json character;
    int64_t units = 0;
};

// Must be called before pay(), as long as the materials are still there.
std::vector<Material> materialsOf(Player& player, const Price& price) {
    std::vector<Material> materials;
    for (const auto& [id, count] : price.units) {
        materials.push_back({player.character(id), count});
    }
    return materials;
}

// What so many levels add to his figures.
void riseByLevels(Json& character, const Json& kind, int64_t levels) {
    // From level 1 to the highest there is one step less than there are levels. At least 1 keeps
    // the division valid for kinds with a single level.
    const int64_t steps = std::max<int64_t>(1, kind.value("maxLevel", 1) - 1);
    const auto rise = [&](const char* figure, const char* least, const char* most) {
        const int64_t gain = kind.value(most, 0) - kind.value(least, 0);
        // Multiplying first keeps the fraction until the end. From 100 to 1000 over 10 levels,
        // three levels add 900 * 3 / 9 = 300.
        character[figure] = character.at(figure).get<int64_t>() + gain * levels / steps;
    };
    rise("stamina", "minHealth", "maxHealth");
    rise("attack", "minAttackDamage", "maxAttackDamage");
    rise("healing", "minRestoration", "maxRestoration");
}

// Spreads the experience evenly over the levels. With 50 levels and a limit of 4900 a step is 100,
// so 250 + 130 = 380 experience makes level 4. The figures rise only by the levels gained now,
// since the earlier ones are already in them.
void addExperience(Json& character, int64_t experience) {
    const Json& kind = kindOf(character);
    const int64_t highest = kind.value("maxLevel", 1);
    const int64_t all = kind.value("limitExp", 0);
    // Whoever is at the top gains no experience either. The test also keeps the divisor below
    // above zero and makes sure that the clamp's lower bound doesn't exceed its upper one.
    if (character.at("level") >= highest || highest < 2) {
        return;
    }
    const int64_t step = std::max<int64_t>(1, all / (highest - 1));
    const int64_t now = std::min(character.at("exp").get<int64_t>() + experience, all);
    const int64_t before = character.at("level");
    // The present level is the lower bound, so nobody falls back if his experience would give
    // less.
    const int64_t level = std::clamp(1 + now / step, before, highest);
    riseByLevels(character, kind, level - before);
    character["level"] = level;
    character.update(levelValues(character.at("character_id"), level));
    // Written after levelValues() has been merged in, so that the new experience is what stays.
    character["exp"] = now;
}

// Where he keeps what cells have given him.
std::string cellFigureOf(const std::string& status) {
    // Healing breaks the pattern of the other names. Cells write under these names and evolution
    // reads them, so both have to ask here.
    return status == "healing" ? "limit_break_healing" : "limit_break_plus_" + status;
}

// Raises both the count of points and the figure behind it. Only the new points go to
// raiseByPlus(), because the older ones are already part of the figure.
void addPlus(Json& character, const char* status, int64_t plus) {
    const std::string name = std::string("plus_") + status;
    character[name] = character.value(name, 0) + plus;
    raiseByPlus(character, {{name, plus}});
}

// Hands the plus points of the materials on, up to the most of a kind that the game knows. Answers
// the price, which counts all that he has then.
int64_t handPlusOn(const std::vector<Material>& materials, Json& character) {
    // Changes the character it is given, so a caller who wants only the price must pass a copy.
    constexpr int64_t kMost = 100;
    int64_t gained = 0;
    int64_t total = 0;
    for (const char* const status : kStatuses) {
        const std::string name = std::string("plus_") + status;
        int64_t offered = 0;
        for (const Material& material : materials) {
            offered += material.units * material.character.value(name, 0);
        }
        const int64_t now = character.value(name, 0);
        // At 95 points with 12 offered, only 5 are taken. Nothing is taken from 100 on, as the
        // lower bound is 0.
        const int64_t more = std::clamp<int64_t>(kMost - now, 0, offered);
        addPlus(character, status, more);
        gained += more;
        total += now + more;
    }
    // The price depends on all points held afterwards, not on those gained: 95 raised to 100
    // stamina beside 20 attack is charged as 120. If nothing was gained it costs nothing, however
    // many he has.
    return gained > 0 ? total * COINS_PER_PLUS : 0;
}

// Who is of the same kind, or has the same skill, raises it.
void addSkillLevels(Json& character, const std::vector<Material>& materials) {
    constexpr int64_t kHighest = 5;
    const auto skill = kindOf(character).value("abilityId", 0);
    for (const Material& material : materials) {
        // Only the ability ids are compared, and those without an ability never match. Each unit
        // adds one level up to 5, so level 3 with four units ends at 5.
        if (skill > 0 && kindOf(material.character).value("abilityId", 0) == skill) {
            character["skill_level"] =
                std::min(kHighest, character.value("skill_level", 1) + material.units);
        }
    }
}

// What the materials add to his own; secret books have a skill each.
Json offerTeamSkills(const std::vector<Material>& materials) {
    constexpr int kSlots = 5;
    constexpr int64_t kFirstBook = 7002;
    constexpr int64_t kLastBook = 7099;
    Json offered = Json::array();
    // Empty slots have id 0 and are left out. The same skill may be offered several times;
    // finish() adds those entries up.
    const auto offer = [&offered](int64_t id, int64_t plus) {
        if (id > 0) {
            offered.push_back({{"option_skill_id", id}, {"option_skill_plus", plus}});
        }
    };
    for (const Material& material : materials) {
        const int64_t kind = material.character.at("character_id");
        if (kind >= kFirstBook && kind <= kLastBook) {
            // Book 7002 offers skill 1 and book 7005 skill 4, with one plus for each unit.
            offer(kind - kFirstBook + 1, material.units);
        }
        for (int slot = 1; slot <= kSlots; ++slot) {
            const std::string name = "option_skill_" + std::to_string(slot);
            offer(material.character.value(name + "_id", 0),
                  material.character.value(name + "_plus", 0) * material.units);
        }
    }
    return offered;
}

// Each unit counts, so three units of a kind worth 2 points give 6.
int64_t countArenaPoints(const std::vector<Material>& materials) {
    int64_t points = 0;
    for (const Material& material : materials) {
        points += kindOf(material.character).value("zurovezEraroPoint", 0) * material.units;
    }
    return points;
}

Json start(Player& player, const Request& request) {
    const int64_t id = player.world.newTransaction();
    // The two nulls are the state: the first is filled once the power-up is carried out, the
    // second once it is finished. findNew() and finish() rely on that.
    player.notes[kOpen][std::to_string(id)] = {{"id", id},
                                               {"is_automatic", request.number("category") == 1},
                                               {"master_user_character_id", nullptr},
                                               {"finished_at", nullptr}};
    return {{"transaction_id", id}};
}

// Answers a reference into the player's notes, so changes to it are kept. The name differs because
// show() gets the id as "id".
Json& findOpen(Player& player, const Request& request, const char* name = "transaction_id") {
    Json& all = player.notes[kOpen];
    const auto found = all.find(std::to_string(request.number(name)));
    if (found == all.end()) {
        throw Refusal{404, "no such transaction"};
    }
    return *found;
}

// Each is carried out once; the world repeats the reply.
Json& findNew(Player& player, const Request& request) {
    Json& transaction = findOpen(player, request);
    if (!transaction.at("master_user_character_id").is_null()) {
        throw Refusal{404, "done already"};
    }
    return transaction;
}

// Notes what is left to be chosen.
Json close(Json& transaction, int64_t base, Json reply) {
    // Setting this marks the transaction as carried out, which is why close() comes last: a
    // refusal before it leaves the transaction open for another try.
    transaction["master_user_character_id"] = base;
    // These two limit what finish() may hand out later. A reply without them, as from
    // addPlusPoints(), leaves no skills and no points to choose.
    transaction["available_option_skill_values"] =
        reply.value("available_option_skill_values", Json::array());
    transaction["dividable_zurovez_eraro_point"] =
        reply.contains("zurovez_eraro")
            ? reply.at("zurovez_eraro").at("dividable_zurovez_eraro_point")
            : Json(0);
    return reply;
}

// Works out the price on one copy and the result on another, pays in between, and stores the
// result at the end. The checks that refuse all come before the payment or within it.
Json powerUp(Player& player, const Request& request, Json& transaction) {
    constexpr double kGreat = 1.5;
    constexpr int64_t kUnitsForGreat = 3;
    const int64_t id = request.number("master_user_character_id");
    const Json before = player.character(id);
    Price price;
    int64_t units = 0;
    for (const Json& material : request.body.at("slave_user_character_ids")) {
        // The request lists one id per unit, so an id given three times means three units of that
        // entry.
        ++price.units[material];
        ++units;
    }
    // The character can't be his own material, as paying would use him up.
    if (units == 0 || price.units.contains(id)) {
        throw Refusal{400, "nobody to be used"};
    }
    const std::vector<Material> materials = materialsOf(player, price);
    // A copy for the price alone. The points have to be tried out to know how many fit, but the
    // character who counts gets them only after the payment.
    Json richer = before;
    price.coins =
        units * before.value("necessary_money_for_composition", 0) + handPlusOn(materials, richer);
    pay(player, price);

    // From three units on, experience is half as much again: four units worth 100 each give 600
    // instead of 400.
    const double rank = units < kUnitsForGreat ? 1 : kGreat;
    double experience = 0;
    Json after = before;
    for (const Material& material : materials) {
        experience += rank * static_cast<double>(material.units) *
                      material.character.value("available_exp_for_composition", 0);
    }
    addExperience(after, std::llround(experience));
    addSkillLevels(after, materials);
    for (const Json& skill : request.body.value("potential_skill_levels", Json::array())) {
        after["potential_skill_" + std::to_string(skill.at("number").get<int>()) + "_level"] =
            skill.at("level");
    }
    after["composition_count"] = after.value("composition_count", 0) + 1;
    // The pair shows him before and after the experience. The plus points are still missing here
    // on purpose of the order: they are added below and told separately under "plus".
    Json reply{{"success_rank", rank},
               {"used_money", price.coins},
               {"user_character", {before, after}},
               {"available_option_skill_values", offerTeamSkills(materials)},
               {"zurovez_eraro", {{"dividable_zurovez_eraro_point", countArenaPoints(materials)}}}};
    if (handPlusOn(materials, after) > 0) {
        reply["plus"] = {{"user_character", after}};
    }
    // He is stored before the reply reads him back, so that the phone sees what the server keeps.
    player.changeCharacter(id, after);
    reply["master_user_character"] = player.character(id);
    reply["need_option_skill_choice"] = !reply.at("available_option_skill_values").empty();
    // Read after the payment, so the coins told are those that are left.
    reply["current_user"] = player.figures;
    return close(transaction, id, reply);
}

Json execute(Player& player, const Request& request) {
    return powerUp(player, request, findNew(player, request));
}

// A new player has nothing to choose after it.
Json executeFirst(Player& player, const Request& request) {
    // Stands in for a stored transaction, so close() has somewhere to write and the notes stay
    // empty. There is no start() before this request and no finish() after it.
    Json transaction = Json::object();
    return powerUp(player, request, transaction);
}

// Spends points from the player's stock instead of materials. The stock is checked for all three
// figures first and the coins follow in pay(), so when the points are taken nothing can be refused
// for want of either.
Json addPlusPoints(Player& player, const Request& request) {
    Json& transaction = findNew(player, request);
    const int64_t id = request.number("master_user_character_id");
    const Json before = player.character(id);
    const Json& points = request.body.at("plus_points");
    int64_t total = 0;
    for (const char* const status : kStatuses) {
        const int64_t point = points.at(status);
        if (point < 0 || player.figure(std::string("stock_plus_") + status) < point) {
            throw Refusal{400, "not enough points"};
        }
        total += point;
    }
    pay(player, {.coins = total * COINS_PER_STOCKED_PLUS});
    Json after = before;
    for (const char* const status : kStatuses) {
        player.pay(std::string("stock_plus_") + status, points.at(status));
        addPlus(after, status, points.at(status));
    }
    player.changeCharacter(id, after);
    return close(transaction, id,
                 {{"success_rank", 1},
                  {"used_money", total * COINS_PER_STOCKED_PLUS},
                  {"used_plus_points", points},
                  {"user_character", {before}},
                  {"plus", {{"user_character", after}}},
                  {"master_user_character", after},
                  {"current_user", player.figures}});
}

// Applies what the player chose from the offers that close() noted. It needs a transaction that is
// carried out but not finished. An automatic one skips the choice altogether and is merely closed.
Json finish(Player& player, const Request& request) {
    constexpr int kSlots = 5;  // a skill has as many levels
    Json& transaction = findOpen(player, request);
    if (transaction.at("master_user_character_id").is_null() ||
        !transaction.at("finished_at").is_null()) {
        throw Refusal{404, "nothing to be finished"};
    }
    const int64_t id = transaction.at("master_user_character_id");
    // A copy, so that the refusal for too many points further down leaves the stored character
    // untouched.
    Json character = player.character(id);
    if (!transaction.at("is_automatic")) {
        // Adds up the plus for each skill, from the materials and from his own slots. Own +2 and
        // two offers of +2 make 6, which is cut to 5 below. Empty slots gather under id 0, which
        // isn't used.
        std::map<int64_t, int64_t> levels;
        for (const Json& skill : transaction.at("available_option_skill_values")) {
            levels[skill.at("option_skill_id")] += skill.at("option_skill_plus").get<int64_t>();
        }
        const auto nameOf = [](int slot) { return "option_skill_" + std::to_string(slot); };
        // All slots have to be read before the next loop writes the first one, because a skill may
        // move to another slot.
        for (int slot = 1; slot <= kSlots; ++slot) {
            levels[character.value(nameOf(slot) + "_id", 0)] +=
                character.value(nameOf(slot) + "_plus", 0);
        }
        for (int slot = 1; slot <= kSlots; ++slot) {
            const int64_t skill = request.body.at("option_skills").value(std::to_string(slot), 0);
            character[nameOf(slot) + "_id"] = skill;
            character[nameOf(slot) + "_plus"] =
                skill > 0 ? std::min<int64_t>(levels[skill], kSlots) : 0;
        }
        const Json& points = request.body.at("zurovez_eraro_points");
        const std::tuple<const char*, const char*> skills[] = {
            {"pirates_active_skill", "zurovez_eraro_point_for_active_skill"},
            {"pirates_passive_skill", "zurovez_eraro_point_for_passive_skill"},
            {"pirates_gp_ability", "zurovez_eraro_point_for_gp_ability"},
        };
        int64_t total = 0;
        for (const auto& [name, figure] : skills) {
            total += points.value(name, 0);
            character[figure] = character.value(figure, 0) + points.value(name, 0);
        }
        // The three kinds share one supply, so it is their sum that must not exceed what the
        // materials gave.
        if (total > transaction.at("dividable_zurovez_eraro_point")) {
            throw Refusal{400, "too many points"};
        }
    }
    player.changeCharacter(id, character);
    // finish() asks only whether this is null, so any text prevents a second finish.
    transaction["finished_at"] = "2020/01/01 00:00:00";
    return {{"master_user_character", player.character(id)}};
}

Json show(Player& player, const Request& request) {
    return {{"composition_transaction", findOpen(player, request, "id")}};
}

// ---- evolution ----------------------------------------------------------------------------------

// Only an ordinary evolution begins anew, and then only with another skill.
Json evolvedValues(const Json& base, const Json& recipe) {
    // Builds the new character from his start values and puts back what he had earned: plus
    // points, the gifts of cells and, for some recipes, his level. These have to be added anew
    // because the start values contain none of them.
    const auto skillOf = [](const Json& character) {
        return masterRow("MstCharacter", "serverId", character).value("abilityId", int64_t{0});
    };
    Json values = startValues(recipe.at("afterCharacterId"));
    raiseByPlus(values, base);
    for (const char* const status : kStatuses) {
        values[status] = values.at(status).get<int64_t>() + base.value(cellFigureOf(status), 0);
    }
    // Recipe type 0 or none means starting over at the first level; any other type keeps the level
    // and the experience.
    const bool keepsLevel = recipe.value("recipeType", 0) != 0;
    if (keepsLevel) {
        // Start values stand for level 1, so a character of level 30 gets 29 levels' worth of the
        // new kind's growth.
        riseByLevels(values, masterRow("MstCharacter", "serverId", recipe.at("afterCharacterId")),
                     base.at("level").get<int64_t>() - 1);
        for (const char* const kept : {"level", "min_exp", "exp", "max_exp"}) {
            values[kept] = base.at(kept);
        }
    }
    // The skill level survives either with the character's level or when both kinds have the same
    // ability; otherwise the start value stays.
    if (keepsLevel || skillOf(base.at("character_id")) == skillOf(recipe.at("afterCharacterId"))) {
        values["skill_level"] = base.at("skill_level");
    }
    return values;
}

// Exchanges a character for the one that the recipe names, with exactly the materials it asks for.
// He keeps his id, so whatever refers to him by it still finds him.
Json evolve(Player& player, const Request& request) {
    const int64_t id = request.number("master_user_character_id");
    Json character = player.character(id);
    const Json& recipe =
        masterRow("MstEvolution", "recipeId", request.number("evolution_recipe_id"));
    if (recipe.empty() || recipe.at("beforeCharacterId") != character.at("character_id")) {
        throw Refusal{404, "he can't become that"};
    }
    // Sorted collections that keep duplicates, so the order of the materials doesn't matter but
    // their number does: if 5, 5 and 9 are needed, 5 and 9 alone are refused.
    std::multiset<int64_t> needed;
    for (const Json& row : masterRows("MstEvolutionMaterial")) {
        if (row.at("beforeCharacterId") == recipe.at("beforeCharacterId") &&
            row.at("seqNo") == recipe.at("seqNo")) {
            needed.insert(row.at("materialCharacterId").get<int64_t>());
        }
    }
    Price price{.coins = recipe.value("price", 0)};
    std::multiset<int64_t> given;
    for (const Json& material : request.body.at("slave_user_character_ids")) {
        ++price.units[material];
        // The recipe names kinds, while the price needs the player's own entries, so each material
        // is noted in both ways.
        given.insert(player.character(material).at("character_id").get<int64_t>());
    }
    if (given != needed || price.units.contains(id)) {
        throw Refusal{404, "other materials are needed"};
    }
    // Must come before pay(), which may remove the materials, and before evolvedValues(), which
    // builds the new figures from the plus points he has by then.
    price.coins += handPlusOn(materialsOf(player, price), character);
    pay(player, price);
    // Merges the new values over the old ones, so fields that evolvedValues() doesn't name stay as
    // they were.
    character.update(evolvedValues(character, recipe));
    player.changeCharacter(id, character);
    player.notes["logbook"][std::to_string(recipe.at("afterCharacterId").get<int64_t>())] = true;
    return {{"user_character", player.character(id)}, {"current_user", player.figures}};
}

// ---- items --------------------------------------------------------------------------------------

Json replyOf(Player& player, int64_t id) {
    Json items = Json::array();
    // Items are kept by their ids as text, so each key is turned back into a number. The whole
    // list goes out, not just what was used.
    for (const auto& [item, count] : player.items.items()) {
        items.push_back({{"item_id", std::atoll(item.c_str())}, {"quantity", count}});
    }
    return {{"user_character", player.character(id)},
            {"user_items", items},
            {"user_effect_pencil_items", items},
            {"user_money", player.figure(kCoins)}};
}

// What a cell gives, under the names by which characters have it.
void addCell(Json& character, const Json& effects) {
    // Names with "plus_" add to what is there, and others replace it. So "plus_attack" of 30
    // raises both limit_break_plus_attack and attack by 30, while a name with "update_" is stored
    // with "limit_break_" before it.
    for (const auto& [name, value] : effects.items()) {
        if (!name.starts_with("plus_")) {
            const bool isSkill = name.starts_with("update_");
            character[isSkill ? "limit_break_" + name : name] = value;
            continue;
        }
        const std::string status = name.substr(std::string("plus_").size());
        const std::string figure = cellFigureOf(status);
        const int64_t more = value;
        // Kept apart from the figure as well, since evolution rebuilds the figures and has to add
        // these again.
        character[figure] = character.value(figure, 0) + more;
        if (std::ranges::find(kStatuses, status) != kStatuses.end()) {
            character[status] = character.value(status, 0) + more;
        }
    }
}

// Opens all cells after the last opened one up to the wanted one, for a single payment: from 2 to
// 5 it opens 3, 4 and 5. If he isn't ready for one of them, none is opened, because the changes
// are made to a copy.
Json openCells(Player& player, const Request& request) {
    const int64_t id = request.number("user_character_id");
    Json character = player.character(id);
    const int64_t opened = character.value("limit_break_sequence", 0);
    const int64_t wanted = request.number("sequence");
    Price price;
    int64_t last = opened;
    for (const Json& cell : masterRows("MstLimitBreak")) {
        const int64_t sequence = cell.at("sequence");
        if (cell.at("characterId") != character.at("character_id") || sequence <= opened ||
            sequence > wanted) {
            continue;
        }
        const Json& recipe = masterRow("MstLimitBreakRecipe", "limitBreakId", cell.at("uniqueId"));
        if (character.value("level", 1) < recipe.value("requireCharacterLevel", 0) ||
            character.value("proficiency", 0) < recipe.value("requireProficiency", 0)) {
            throw Refusal{400, "he isn't ready for that"};
        }
        price.coins += recipe.value("requireMoney", 0);
        for (const Json& material : masterRows("MstLimitBreakMaterial")) {
            if (material.at("limitBreakRecipeId") == recipe.at("uniqueId")) {
                price.items[material.at("itemId")] += material.at("quantity").get<int64_t>();
            }
        }
        addCell(character, Json::parse(cell.value("effectsJson", "{}")));
        // Notes the highest cell really found, so asking beyond the end doesn't mark cells that
        // don't exist.
        last = std::max(last, sequence);
    }
    if (last == opened) {
        throw Refusal{404, "no such cell is closed"};
    }
    pay(player, price);
    character["limit_break_sequence"] = last;
    player.changeCharacter(id, character);
    return replyOf(player, id);
}

// Raises proficiency by the items given, up to the higher of the kind's two limits. What goes
// beyond is lost although the items are paid: at 90 of 100, three items of 5 end at 100.
Json drink(Player& player, const Request& request) {
    const int64_t id = request.number("user_character_id");
    const Json& character = player.character(id);
    const Json& kind = kindOf(character);
    const int64_t most =
        std::max(kind.value("maxProficiency", 0), kind.value("extensionMaxProficiency", 0));
    int64_t proficiency = character.value("proficiency", 0);
    if (proficiency >= most) {
        throw Refusal{404, "he knows all"};
    }
    Price price;
    for (const Json& item : request.body.at("user_items")) {
        const int64_t count = item.at("quantity");
        // Added up, so an item listed twice is checked against what he has with both counts
        // together.
        price.items[item.at("item_id")] += count;
        const Json& row = masterRow("MstLimitBreakItem", "uniqueId", item.at("item_id"));
        proficiency += count * Json::parse(row.value("optionsJson", "{}")).value("proficiency", 0);
    }
    pay(player, price);
    player.changeCharacter(id, {{"proficiency", std::min(proficiency, most)}});
    return replyOf(player, id);
}

// Half of the recipe's stones are of his own attribute, an eighth of each other one.
Json openArena(Player& player, const Request& request) {
    constexpr int64_t kLargeDrink = 1003;
    const int64_t id = request.number("user_character_id");
    const Json& character = player.character(id);
    const Json& ability = masterRow("MstPiratesLimitBreakAbility", "serverId",
                                    kindOf(character).value("piratesLimitBreakAbilityId", 0));
    // Status 0 is still closed. Setting it to 1 below makes this a thing that happens once for
    // each character.
    if (ability.empty() || character.value("pirates_limit_break_status", 0) != 0) {
        throw Refusal{404, "there is nothing to be opened"};
    }
    const Json& recipe = masterRow("MstPiratesLimitBreakRecipe", "piratesLimitBreakId",
                                   ability.at("piratesLimitBreakId"));
    Price price;
    price.items[kLargeDrink] = recipe.value("requireItemProficiencyLarge", 0);
    // The id is read only if some are needed, as at() would throw for a recipe without one.
    if (const int64_t count = recipe.value("requireItemLimitBreakExtension", 0)) {
        price.items[recipe.at("requireItemLimitBreakExtensionId")] = count;
    }
    constexpr int64_t kFirstStone = 2001;
    constexpr std::array kStones{"requireItemLimitBreakFragment", "requireItemLimitBreakCrystal",
                                 "requireItemLimitBreakJewel"};
    for (int attribute = 0; attribute < 5; ++attribute) {
        // Attributes count from 1 and the loop from 0. Of 80 stones, 40 are of his own attribute
        // and 10 of each of the four others, which makes 80 again.
        const int part = kindOf(character).value("attributeId", 0) == attribute + 1 ? 2 : 8;
        for (int stone = 0; stone < 3; ++stone) {
            // Three stones for each attribute in a row: attribute 1 with stone 2 is item 2006, and
            // the last of all is 2015.
            price.items[kFirstStone + 3 * attribute + stone] =
                recipe.value(kStones[stone], 0) / part;
        }
    }
    pay(player, price);
    player.changeCharacter(id, {{"pirates_limit_break_status", 1}});
    return replyOf(player, id);
}

// Takes the steps one by one: the wanted step must have a recipe for his kind and be the one right
// after his present step.
Json usePencils(Player& player, const Request& request) {
    constexpr int64_t kFirstPencil = 1007;
    constexpr int64_t kLessForEach = 5;
    const int64_t id = request.number("user_character_id");
    const int64_t step = request.number("step");
    const Json& character = player.character(id);
    const auto& recipes = masterRows("MstEffectPencilRecipe");
    const auto recipe = std::ranges::find_if(recipes, [&](const Json& row) {
        return row.at("characterId") == character.at("character_id") && row.at("step") == step;
    });
    if (recipe == recipes.end() || character.value("effect_pencil_step", 0) != step - 1) {
        throw Refusal{404, "not this step"};
    }
    int64_t count = recipe->at("requiredItemCount");
    // The first step has its full price. From the second on, each earlier composition counted here
    // saves 5 items: 20 with three of them cost 5, and with four or more nothing.
    if (step > 1) {
        const int64_t less =
            kLessForEach * character.value("level_limit_break_composition_count", 0);
        count = std::max<int64_t>(0, count - less);
    }
    // Each step uses an item of its own, so step 1 takes 1007 and step 3 takes 1009.
    pay(player, {.items = {{kFirstPencil + step - 1, count}}});
    player.changeCharacter(id, {{"effect_pencil_step", step}});
    return replyOf(player, id);
}

}  // namespace

Growth::Growth(World& world) {
    world.requests.addForEachTime("POST /compositions/start.json", start);
    world.requests.add("POST /compositions/execute_with_transaction.json", execute);
    world.requests.add("POST /compositions/plus_point_execute", addPlusPoints);
    world.requests.add("POST /compositions/finish", finish);
    world.requests.addForEachTime("GET,POST /composition_transactions/show", show);
    world.requests.add("POST /compositions/evolution_execute.json", evolve);
    world.requests.add("POST /tutorial_compositions/execute.json", executeFirst);
    world.requests.add("POST /tutorial_compositions/evolution_execute.json", evolve);
    world.requests.add("POST /limit_breaks/execute.json", openCells);
    // Two sips may follow each other.
    world.requests.addForEachTime("POST /proficiencies/execute.json", drink);
    world.requests.add("POST /pirates_limit_breaks/execute", openArena);
    world.requests.add("POST /effect_pencils/add_effect", usePencils);
}

}  // namespace sample
