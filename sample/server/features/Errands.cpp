/*
 * Counts what a player does towards his errands, pays for those that reach their number and tells
 * the phone how far he is. A player has one record for each errand that he has begun, while the
 * master tables say what it needs, which errand must be done before it and what it brings.
 * Ordinary errands are paid as soon as the count is full; a panel is only marked as finished then,
 * and paid when the phone asks for it. Records of daily errands go when the game's day changes, so
 * listing and counting see to that first.
 */
#include "sample/server/features/Errands.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Invitations.h"

namespace sample {

namespace {

constexpr const char* kErrands = "MstErrand";
constexpr const char* kGroups = "MstErrandGroup";
constexpr const char* kPanelEnd = "Errand::PanelComplete";
constexpr const char* kWonQuest = "Errand::QuestClearTotal";
// Won quests count here, too, for who came by an invitation.
constexpr const char* kWonWithFriend = "Errand::QuestDeck::Invitation";
// The grades, in their order.
constexpr const char* kGrades[] = {"ErrandGroup::Rookie", "ErrandGroup::Middle",
                                   "ErrandGroup::Master", "ErrandGroup::Challenge"};

std::string groupType(const Json& errand) {
    return masterRow(kGroups, "serverId", errand.value("errandGroupId", 0)).value("gloupType", "");
}

// The pointer leads into the player's own list, so it holds only until a record is added or
// removed. Null means that the errand has not been counted yet.
Json* find(Player& player, int64_t errand) {
    const auto found = std::ranges::find_if(
        player.errands, [errand](const Json& one) { return one.at("errand_id") == errand; });
    return found == player.errands.end() ? nullptr : &*found;
}

bool isDone(Player& player, int64_t errand) {
    const Json* const own = find(player, errand);
    return own && own->at("finished").get<bool>();
}

// Makes the record at the first count. Adding one can move the others, so references from earlier
// calls must not be used afterwards.
Json& recordOf(Player& player, const Json& errand) {
    const int64_t id = errand.at("serverId");
    if (Json* const own = find(player, id)) {
        return *own;
    }
    player.errands.push_back({{"id", id},
                              {"errand_id", id},
                              {"counter", 0},
                              {"total", errand.at("total")},
                              {"finished", false},
                              {"bonus_received_at", nullptr}});
    return player.errands.back();
}

// Gives the player what the errand is worth, in the form in which replies tell of it.
Json pay(Player& player, int64_t errand) {
    // An errand can have several rows of gifts; each is given and told of, and one without rows
    // yields an empty array.
    Json gifts = Json::array();
    for (const Json& gift : masterRows("MstErrandBonus")) {
        if (gift.at("errandId") != errand) {
            continue;
        }
        const std::string type = gift.at("contentType");
        const int64_t quantity = gift.at("quantity");
        const int64_t id = gift.value("contentId", 0);
        if (type == "jewel") {
            player.gain("dpoint", quantity);
            gifts.push_back({{"dpoint/present", {{"quantity", quantity}}}});
        } else if (type == "character") {
            gifts.push_back({{"user_character", player.character(player.addCharacter(id))}});
        } else {
            // Money is a figure of the player; whatever is left here goes among his items by its
            // id.
            type == "gift_item_money" ? player.gain("current_money", quantity)
                                      : player.gainItem(id, quantity);
            gifts.push_back(
                {{"errand_bonus",
                  {{"content_type", type}, {"content_id", id}, {"quantity", quantity}}}});
        }
    }
    return gifts;
}

// Compares only the beginning of the group's type, so groups whose type goes on after the name of
// the grade belong to it, too.
bool isGradeDone(Player& player, const std::string& grade) {
    return std::ranges::all_of(masterRows(kErrands), [&](const Json& errand) {
        return !groupType(errand).starts_with(grade) || isDone(player, errand.at("serverId"));
    });
}

// The group of the next grade, once all errands of the one before are done; 0 for none.
int64_t nextGroup(Player& player, const std::string& finishedType) {
    // Stops before the last grade, which has none after it. When the last Rookie errand is done,
    // this finds the first group whose type begins with Middle. The errand just finished must be
    // marked before the call, or its grade would still look unfinished.
    for (size_t i = 0; i + 1 < std::size(kGrades); ++i) {
        if (finishedType.starts_with(kGrades[i]) && isGradeDone(player, kGrades[i])) {
            for (const Json& group : masterRows(kGroups)) {
                if (group.value("gloupType", "").starts_with(kGrades[i + 1])) {
                    return group.at("serverId");
                }
            }
        }
    }
    return 0;
}

// The newest that another has opened. The phone marks all that came with it.
int64_t newestOpened(Player& player) {
    // Newest means the highest serverId among errands of a grade whose parent is done. It stays 0
    // while there is none, and daily errands don't count, since theirs is not a grade.
    int64_t newest = 0;
    for (const Json& errand : masterRows(kErrands)) {
        const std::string type = groupType(errand);
        const bool hasGrade = std::ranges::any_of(
            kGrades, [&type](const char* grade) { return type.starts_with(grade); });
        if (hasGrade && isDone(player, errand.value("serverParentErrandId", -1))) {
            newest = std::max(newest, errand.at("serverId").get<int64_t>());
        }
    }
    return newest;
}

// Daily ones have their weekday; the game's day begins at four.
bool isToday(const Json& errand) {
    const Json& group = masterRow(kGroups, "serverId", errand.value("errandGroupId", 0));
    // The weekday is that of the day's start, not of the present hour: at three on a Tuesday
    // morning, Monday's errands are still on.
    const int64_t day = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    return group.value("gloupType", "") != "ErrandGroup::Daily" ||
           group.value("dayOfWeek", 0) == lussetBase::util::LTDateTime(day).wday();
}

// Those that are open to the player.
bool isOpen(Player& player, const Json& errand) {
    // A negative parent stands for none, so such an errand is open from the beginning.
    const int64_t parent = errand.value("serverParentErrandId", -1);
    if (errand.value("errandType", "") == kWonWithFriend && !Invitations::inviterOf(player)) {
        return false;
    }
    return (parent < 0 || isDone(player, parent)) && !isDone(player, errand.at("serverId")) &&
           isToday(errand);
}

// Those of each day begin anew with it.
void forgetYesterday(Player& player) {
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    // Null at the very first call, which differs from any day and so takes the same path as a new
    // one.
    Json& day = player.notes["errand_day"];
    if (day == today) {
        return;
    }
    day = today;
    // Whole records go, finished ones included, so the next count starts again from 0 and the
    // errand can be paid again.
    std::erase_if(player.errands.get_ref<Json::array_t&>(), [](const Json& own) {
        return groupType(masterRow(kErrands, "serverId", own.at("errand_id"))) ==
               "ErrandGroup::Daily";
    });
}

Json list(Player& player, const Request&) {
    // Must come before the list is read, or finished errands of an earlier day would be shown as
    // done.
    forgetYesterday(player);
    Json finished = Json::array();
    for (const Json& errand : player.errands) {
        if (errand.at("finished").get<bool>()) {
            finished.push_back(errand.at("errand_id"));
        }
    }
    return {{"user_errands", player.errands},
            {"finished_progress_errand_ids", finished},
            {"errand_group_progress", newestOpened(player)},
            {"page_total", 1}};
}

Json receivePanel(Player& player, const Request& request) {
    const int64_t id = request.number("errand_id");
    Json* const end = find(player, id);
    // Ordinary errands get their date when they are paid, so only finished panels pass here, and
    // each of them once.
    if (!end || !end->at("finished").get<bool>() || !end->at("bonus_received_at").is_null()) {
        throw Refusal{404, "nothing to receive"};
    }
    (*end)["bonus_received_at"] = dateText(Clock::wallSeconds());
    // The parts of the reply are worked out from first to last, so the gifts are paid before the
    // progress and the figures are read.
    return {{"errand_bonuses", {{std::to_string(id), pay(player, id)}}},
            {"user_errands", Json::array({*end})},
            {"errand_group_progress", newestOpened(player)},
            {"current_user", player.figures}};
}

// A panel is done with its nine parts; its gift is fetched by hand.
void finishPanels(Player& player, Json& changed) {
    for (const Json& end : masterRows(kErrands)) {
        if (end.value("errandType", "") != kPanelEnd || isDone(player, end.at("serverId"))) {
            continue;
        }
        // The parts are all other errands with the same group id; the panel's own row is left out,
        // since it can't be done before itself.
        const bool isWhole = std::ranges::all_of(masterRows(kErrands), [&](const Json& part) {
            return part.at("errandGroupId") != end.at("errandGroupId") || part == end ||
                   isDone(player, part.at("serverId"));
        });
        if (isWhole) {
            Json& record = recordOf(player, end);
            // A panel is not counted step by step, so its counter jumps to the total. The date of
            // its bonus stays null, which is what lets receivePanel pay it later.
            record["counter"] = record.at("total");
            record["finished"] = true;
            changed.push_back(record);
        }
    }
}

}  // namespace

Errands::Errands(World& world) {
    world.requests.add("GET /user_errands", list);
    world.requests.add("POST /errands/receive_panel_complete_bonuses", receivePanel);
    world.requests.addToReply("POST /users", [](Player& player, Json& reply) {
        reply["errand_group_progress"] = newestOpened(player);
    });
}

void Errands::count(Player& player, const std::string& type, Json& reply) {
    forgetYesterday(player);
    Json changed = Json::array();
    Json gifts = Json::object();
    int64_t next = 0;
    std::vector<const Json*> open;  // what opens now begins with the next count
    for (const Json& errand : masterRows(kErrands)) {
        const std::string own = errand.value("errandType", "");
        // A won quest counts for both types at once; isOpen then drops the one for friends if
        // nobody has invited the player.
        const bool isCounted = own == type || (own == kWonWithFriend && type == kWonQuest);
        if (isCounted && isOpen(player, errand)) {
            open.push_back(&errand);
        }
    }
    // Raises each by one. With a total of 3, the first two counts only report the record, and the
    // third finishes and pays it.
    for (const Json* errand : open) {
        const int64_t id = errand->at("serverId");
        Json& record = recordOf(player, *errand);
        record["counter"] = record.at("counter").get<int64_t>() + 1;
        if (record.at("counter") >= record.at("total")) {
            record["finished"] = true;
            record["bonus_received_at"] = dateText(Clock::wallSeconds());
            changed.push_back(record);
            gifts[std::to_string(id)] = pay(player, id);
            // One count can finish several errands, and the highest group that they open is told.
            next = std::max(next, nextGroup(player, groupType(*errand)));
        } else {
            changed.push_back(record);
        }
    }
    // Comes after the loop because the errands finished there may be the last parts of a panel.
    finishPanels(player, changed);
    reply["user_errands"] = changed;
    reply["errand_bonuses"] = gifts;
    reply["errand_group_progress"] = newestOpened(player);
    // Without a new group, the reply has no such key at all, rather than a 0.
    if (next != 0) {
        reply["next_errand_group_id"] = next;
    }
    reply["current_user"] = player.figures;
}

}  // namespace sample
