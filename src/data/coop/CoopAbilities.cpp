/*
 * Raises the co-op abilities of a character. getRange, readLevels and getProgress work out what
 * the stock allows and how far a count has come, while release and raise send the player's choice
 * to the server. Once a reply arrives, the stored characters, items and points are brought in line
 * with it. Throughout, what the player has invested is read from the whole character, and
 * attribute and style from the form shown.
 */
#include "data/coop/CoopAbilities.h"

#include <algorithm>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataManager.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstCoopLeaderSkill.h"
#include "db/master/MstCoopSkill.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/MarkedCall.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

using Detail = CharacterDataDetail;

constexpr int kHighestLevel = 150;
constexpr int kSupportMaterial = 9088;
constexpr int kPlusTogether = 500;
constexpr int kPointsForEach = CharacterDataLite::COOP_PLUS_STATUS_COST_PER_ONE;
// The server's words for: what the player has seen no longer holds.
constexpr int kOutdated[] = {200, 201};

int countOf(int characterId) {
    return UserCharacterModel::getSameHoldCharacterCount(characterId);
}

// After these, and when nobody knows whether it counted, only a new start knows all that he has.
std::optional<ASYNC_RESULT> judgeRaise(const RZHttpError& error) {
    const int code = RZHttpAgent::getErrorCode(error);
    const bool isOutdated = std::ranges::find(kOutdated, code) != std::end(kOutdated);
    // ASYNC_RESULT_FAILURE is for a clear refusal with a code other than 200 and 201. A broken
    // connection, for instance, gives no value, since the raise may have gone through.
    return error.isRefusal() && !isOutdated ? std::optional(ASYNC_RESULT_FAILURE) : std::nullopt;
}

std::optional<ASYNC_RESULT> judgeRelease(const RZHttpError& error) {
    const int code = RZHttpAgent::getErrorCode(error);
    const bool isOutdated = std::ranges::find(kOutdated, code) != std::end(kOutdated);
    // More lenient than judgeRaise: an error that is no refusal is a plain failure here too, and
    // the two outdated codes alone give no value.
    return isOutdated ? std::nullopt : std::optional(ASYNC_RESULT_FAILURE);
}

// The reply tells what is left of a stack.
void addSpent(const ServerObject& consumable, const char* name, std::vector<uint64_t>& spent) {
    const ServerObject stack = consumable.object(name);
    const uint64_t id = stack.id("user_character_id");
    // Without a quantity in the reply nothing can be said about the stack, so it is left alone
    // instead of being taken for empty.
    if (id > 0 && stack.has("quantity")) {
        // The reply has the rest, but the change needs what is gone, with the id once for each
        // piece: 12 stored and 9 left put the id into the list three times.
        const int64_t gone =
            UserCharacterModel::getCharacterQuantity(id) - stack.integer("quantity");
        // If more is left than was stored, the difference is negative. It has to become 0 before
        // the cast, which would make a huge count of it.
        spent.insert(spent.end(), static_cast<size_t>(std::max<int64_t>(0, gone)), id);
    }
}

void takeConsumable(const ServerObject& consumable) {
    UserDataManager& user = UserDataManager::getInstance();
    // The present amounts serve as fallbacks: what the reply doesn't mention is saved again as it
    // was, not set to zero.
    const UserDataObject now = user.createUserData();
    const auto number = [&consumable](const char* name, int fallback) {
        return static_cast<int>(consumable.integer(name, fallback));
    };
    UserCurrencies::saveCoopMedalQuantity(
        number("coop_medal", UserCurrencies::getCoopMedalQuantity()));
    // The three stocks are saved in one call, so each needs a value even if just one has changed.
    UserCurrencies::saveStockPlusPoint(number("stock_plus_attack", now.getStockPlusAttack()),
                                       number("stock_plus_stamina", now.getStockPlusStamina()),
                                       number("stock_plus_healing", now.getStockPlusHealing()));
    constexpr int64_t kDrop = MstLimitBreakItemModel::UNIQUE_ID_LUCK_DROP;
    user.setUserItemQuantity(kDrop, number("luck_drop_count", user.getUserItemQuantity(kDrop)));
}

}  // namespace

int CoopAbilities::getMaterialId(const ShownCharacter& character, Way way) {
    // Makes sense for CAPTAIN_SKILL and SKILL, for which getRange calls it; every other way would
    // get the skill book as well.
    return way == CAPTAIN_SKILL
               ? kSupportMaterial
               : MstCoopSkillModel::getUseSkillBookId(character.whole->isChoVantraCharacter(),
                                                      character.record->getCoopAttribute());
}

bool CoopAbilities::isOpenForFigures(const CharacterDataDetail& whole) {
    // The sum counts, not the single values: 200, 200 and 100 are enough, 499 in one alone are
    // not.
    return whole.healthPlus + whole.attackDamagePlus + whole.restorationPlus >= kPlusTogether;
}

CoopAbilities::Range CoopAbilities::getRange(const ShownCharacter& character, Way way) {
    const Detail& whole = *character.whole;
    const Detail& shown = *character.record;
    const UserDataManager& manager = UserDataManager::getInstance();
    const UserDataObject user = manager.createUserData();
    const auto upTo = [](int begin, int stock, int most) {
        // Gives the present value, the highest one that can be reached, and the stock. From 3 with
        // 10 in stock and a limit of 8 that is 3 to 8. The outer max keeps the end from falling
        // below the beginning when the value is already above the limit.
        return Range{begin, std::max(begin, std::min(begin + stock, most)), stock};
    };
    const auto plus = [&whole](int begin, int stock) {
        // One step costs kPointsForEach points, and the integer division drops a rest that doesn't
        // pay for a full step. While the figures aren't open, the range ends where it begins.
        const int most = isOpenForFigures(whole) ? std::min(begin + stock / kPointsForEach,
                                                            CharacterDataLite::PLUS_STATUS_COOP_MAX)
                                                 : begin;
        // The stock stays in points here, while beginning and end are steps.
        return Range{begin, std::max(begin, most), stock};
    };
    switch (way) {
    case CAPTAIN_SKILL:
        // The material already used belongs to the whole character, but the limit depends on the
        // attribute of the form shown.
        return upTo(whole.coopSupportMaterialCount, countOf(getMaterialId(character, way)),
                    MstCoopLeaderSkillModel::loadCoopLeaderSkillMaxMaterialCount(
                        shown.getCoopAttribute(), whole.hasVersusChildCharacters));
    case SKILL:
        return upTo(whole.coopSkillBookCount, countOf(getMaterialId(character, way)),
                    MstCoopSkillModel::loadCoopSkillMaxMaterialCount(
                        shown.piratesStyle, whole.hasVersusChildCharacters));
    case LUCK:
        return upTo(whole.getLuck(),
                    manager.getUserItemQuantity(MstLimitBreakItemModel::UNIQUE_ID_LUCK_DROP),
                    CharacterDataLite::MAX_LUCK);
    case HEALTH: return plus(whole.getCoopPlusStamina(), user.getStockPlusStamina());
    case ATTACK: return plus(whole.getCoopPlusAttack(), user.getStockPlusAttack());
    default: return plus(whole.getCoopPlusHealing(), user.getStockPlusHealing());
    }
}

// Lists the material count at which each level is reached, the lowest level first. getProgress
// searches this list by halving, so the counts must not fall from one level to the next.
std::vector<int> CoopAbilities::readLevels(const ShownCharacter& character, Way way) {
    const bool isVersus = character.whole->hasVersusChildCharacters;
    const auto read = [isVersus](const auto& rows) {
        std::vector<int> levels;
        for (const auto& row : rows) {
            // Versus characters have a column of their own in the same rows.
            levels.push_back(isVersus ? row.versusCharacterConsumption : row.consumption);
        }
        return levels;
    };
    using Captain = masterdb2::MstCoopLeaderSkill;
    using Skill = masterdb2::MstCoopSkill;
    return way == CAPTAIN_SKILL
               ? read(
                     findRows<Captain>(Captain::TrademarkId == character.record->getCoopAttribute())
                         .orderBy(Captain::Level)
                         .all())
               : read(findRows<Skill>(Skill::PiratesStyle == character.record->piratesStyle)
                          .orderBy(Skill::Level)
                          .all());
}

// Turns a count into level, percent towards the next level and pieces still needed. With levels at
// 10, 30 and 60, a count of 40 gives level 2, (40 - 30) * 100 / 30 = 33 percent and 20 to go.
CoopAbilities::Progress CoopAbilities::getProgress(const std::vector<int>& levels, int count) {
    // Finds the first threshold above the count, so one that is met exactly counts as reached: 30
    // is already level 2, at 0 percent.
    const auto next = std::ranges::upper_bound(levels, count);
    const auto level = static_cast<int>(next - levels.begin());
    // Past the last threshold there is no next one to read. An empty list ends here too, as level
    // 0 with 100 percent.
    if (next == levels.end()) {
        return {level, 100, 0};
    }
    // Below the first level there is no threshold before, so progress counts from 0.
    const int begin = level > 0 ? *(next - 1) : 0;
    return {level, *next > begin ? (count - begin) * 100 / (*next - begin) : 0, *next - count};
}

// ---- requests -----------------------------------------------------------------------------------

bool CoopAbilities::isReleasedByLevel(const CharacterDataDetail& character) {
    return character.level >= kHighestLevel;
}

int64_t CoopAbilities::getBookId(const ShownCharacter& character) {
    return MstLimitBreakItemModel::getCoopBookId(character.whole->isChoVantraCharacter(),
                                                 character.record->getCoopAttribute());
}

void CoopAbilities::noteReleased(uint64_t userCharacterId) {
    UserCharacterModel::updateCharacterMultiBattleStatusRelease(userCharacterId);
    CharacterDataManager::renew(userCharacterId);
}

void CoopAbilities::release(const ShownCharacter& character, RZHttpAgent& agent,
                            AsyncCallback done) {
    const uint64_t id = character.whole->userCharacterId;
    // 0 stands for no book: at the highest level the release costs none, and then it is neither
    // sent nor taken from the stock.
    const int64_t book = isReleasedByLevel(*character.whole) ? 0 : getBookId(character);
    std::vector<JsonMember> body{{"user_character_id", id}};
    if (book > 0) {
        body.emplace_back("item_id", book);
    }
    // Captures plain values, since the character is passed by reference and may be gone when the
    // reply comes.
    const auto read = [id, book](const JsonTree&) {
        // The content of the reply isn't used, so the release and the spent book are entered here
        // by hand.
        noteReleased(id);
        if (book > 0) {
            UserDataManager& user = UserDataManager::getInstance();
            // Stops at 0, in case the stored quantity was already too low.
            user.setUserItemQuantity(book, std::max(0, user.getUserItemQuantity(book) - 1));
        }
        return ASYNC_RESULT_SUCCESS;
    };
    callServerMarking<UserCharacterModel>(agent,
                                          {.path = "/coops/abilities/unlock",
                                           .body = jsonObject(body),
                                           .communicationHandling = HTTPERROR_HANDLING_SELECT,
                                           .needsReply = false,
                                           .judge = judgeRelease},
                                          read, std::move(done));
}

void CoopAbilities::raise(const ShownCharacter& character, const Increase& increase,
                          RZHttpAgent& agent, AsyncCallback done) {
    // The server takes nothing from who has other medals by now: a second try can't cost twice.
    std::vector<JsonMember> body{{"master_user_character_id", character.whole->userCharacterId},
                                 {"current_coop_medal", UserCurrencies::getCoopMedalQuantity()}};
    // The id above is that of the whole character, so the server has to be told which form is
    // meant.
    if (character.whole->hasVersusChildCharacters) {
        body.emplace_back("versus_child_character_id", character.record->characterId);
    }
    // Indexed by Way, so the order must match its values, and a new way needs its name at the same
    // place.
    constexpr const char* kNames[] = {
        "coop_support_material_count", "coop_skill_book_count", "luck_drop_count",
        "coop_plus_stamina",           "coop_plus_attack",      "coop_plus_healing"};
    for (int way = CAPTAIN_SKILL; way < WAYS; ++way) {
        if (increase[way] > 0) {
            // Figures are chosen in steps but paid in points, so an increase of 3 is sent as 3 *
            // kPointsForEach. The other ways send the count itself, and ways without an increase
            // are left out.
            body.emplace_back(kNames[way], increase[way] * (way >= HEALTH ? kPointsForEach : 1));
        }
    }
    const auto read = [](const JsonTree& reply) {
        const ServerObject json(reply);
        const ServerObject consumable = json.object("consumable");
        CharacterDataManager::Change change;
        // addSpent compares the reply with the quantities stored at this moment, so both calls
        // must come before the change is applied.
        addSpent(consumable, "support_material", change.spent);
        addSpent(consumable, "skill_book", change.spent);
        if (json.has("user_character")) {
            change.characters.push_back(json.member("user_character"));
        }
        // Spent material and the raised character go in as one change; medals, points and luck
        // items are no characters and follow separately.
        CharacterDataManager::apply(change);
        takeConsumable(consumable);
        return ASYNC_RESULT_SUCCESS;
    };
    callServerMarking<UserCharacterModel>(agent,
                                          {.path = "/compositions/coop_ability_execute",
                                           .body = jsonObject(body),
                                           .communicationHandling = HTTPERROR_HANDLING_SELECT,
                                           .judge = judgeRaise},
                                          read, std::move(done));
}
