/*
 * Describes the bounty rankings of players and of alliances as one Ranking with two tabs. Both
 * tabs get their lists from createLists: those around the player or his alliance, the top and the
 * risers, with a row look for each kind. The replies tell when the ranking will next be made anew;
 * that time is kept in one shared value, from which the clock's text and the check for outdated
 * lists are both worked out.
 */
#include "data/social/UserAllianceDataManager.h"
#include "data/user/Login.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/ranking/Rankings.h"
#include "text/bounty_ranking.h"
#include "text/vinclabattle_ranking.h"
#include "ui/layout/common.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/TimeText.h"

using namespace rzresource::bounty_ranking;
using engine::Node;
using Text = RankingRowLook::Text;

namespace {

// By how many places he is higher or lower than the last time.
void addChange(Node* row, const ServerObject& entry, const engine::Point& place) {
    // An entry that has kept its place gets neither an arrow nor a number.
    if (const int64_t change = entry.integer("rank_difference")) {
        RankingRow::addPicture(row,
                               change > 0 ? "pirates_alliance_base_ranking_diff_up.png"
                                          : "pirates_alliance_base_ranking_diff_down.png",
                               place);
        // The arrow already tells the direction, so the minus sign is cut off: -12 is shown as 12,
        // and 5 stays 5.
        const std::string places = std::to_string(change).substr(change < 0 ? 1 : 0);
        RankingRow::addText(
            row, {.member = nullptr, .place = place + engine::Point{12, 0}, .format = places},
            nullptr);
    }
}

// file is a pattern with two numbers, which the helper fills in for the rank of the entry's
// alliance. The two kinds of rows pass different patterns, since their emblems differ in shape.
void addEmblem(Node* row, const ServerObject& entry, const char* file, const engine::Point& place,
               float scale) {
    RankingRow::addPicture(row,
                           AllianceRankEmblemHelper::getAllianceRankEmblemName(
                               entry.integer("vincla_alliance_rank_id"), file),
                           place, scale);
}

RankingRowLook bountyPlayerRow() {
    const auto addMore = [](Node* row, yajl_val value, bool) {
        const ServerObject entry(value);
        RankingRow::addBoardGameBadge(row, entry, {62, 55}, 0.6f);
        addChange(row, entry, {105, 75});
        // The name decides whether there is an emblem: a player whose entry has an empty alliance
        // name is drawn without one.
        if (!entry.text("alliance_name").empty()) {
            addEmblem(row, entry, "pirates_alliance_rank_%02d_%02d.png", {78, 26}, 0.8f);
        }
    };
    return {.size = {290, 88},
            .ownGround = "pirates_alliance_list_base_user_self.png",
            .ground = "pirates_alliance_list_base_user.png",
            .badge = "pirates_alliance_label_ranking_%02d.png",
            .badgePlace = {30, 70},
            .icon = "character_id",
            .iconPlace = {32, 32},
            .iconSize = 44,
            .pictures = {{"friend_list_bounty.png", {225, 6}}},
            .texts = {{.member = "nickname", .place = {78, 42}, .width = 130},
                      {.member = "achievement",
                       .place = {80, 58},
                       .color = FontCodes::FONT_COLOR_BLACK,
                       .width = 190,
                       .isTold = true},
                      {.member = "alliance_name", .place = {104, 24}, .width = 140},
                      {.member = "level",
                       .place = {284, 42},
                       .anchor = 1,
                       .format = BOUNTY_RANKING_LIST_ITEM_PIRATE_LEVEL_DESCRIPTION.get() +
                                 std::string("%s")},
                      {.member = "bounty", .place = {284, 6}, .anchor = 1}},
            .addMore = addMore};
}

RankingRowLook allianceRow() {
    const auto addMore = [](Node* row, yajl_val value, bool) {
        const ServerObject entry(value);
        if (entry.integer("vincla_alliance_rank_id") > 0) {
            addEmblem(row, entry, "item_t_pirates_alliance_rank_%02d_%02d.png", {29, 31}, 1);
        }
        // The change of place is shown for a disbanded alliance as well, while the emblem above
        // depends on a rank id greater than zero.
        addChange(row, entry, {105, 58});
        // The entry of a disbanded alliance stays until the ranking is made anew.
        Text name{.member = "name",
                  .place = {72, 42},
                  .color = FontCodes::FONT_COLOR_BLACK,
                  .width = 125};
        // An id of 0 marks such an entry. With its member cleared, the text shows its format as it
        // stands, which is the fixed name for a disbanded alliance; place, color and width stay
        // the same.
        if (entry.integer("id") == 0) {
            name.member = nullptr;
            name.format =
                rzresource::vinclabattle_ranking::ALLIANCE_RANKING_ITEM_DISBOUNDED_NAME.get();
        }
        RankingRow::addText(row, name, value);
    };
    // The name is missing from these texts because it depends on the entry, and addMore draws it.
    // The player's own row is found by his alliance and not by himself.
    return {.size = {290, 64},
            .ownGround = "pirates_alliance_list_base_alliance_self.png",
            .ground = "pirates_alliance_list_base_alliance.png",
            .badge = "pirates_alliance_label_ranking_%02d.png",
            .badgePlace = {30, 55},
            .pictures = {{"friend_list_bounty.png", {225, 6}}},
            .texts = {{.member = "description", .place = {84, 24}, .width = 180},
                      {.member = "member_count",
                       .place = {284, 44},
                       .anchor = 1,
                       .format = BOUNTY_RANKING_LIST_ITEM_PIRATE_CAPACITY_DESCRIPTION.get() +
                                 std::string(" %s/10")},
                      {.member = "total_bounty", .place = {284, 6}, .anchor = 1}},
            .addMore = addMore,
            .own = RankingRowLook::Own::AllianceId};
}

using Hear = std::function<void(const ServerObject& reply)>;

// kind is the beginning of the path's last part and brings its own underscore: user_ leads to
// /bounty_rankings/user_around, user_top and user_rising_rankers.
std::vector<Ranking::List> createLists(const std::string& kind, const RankingRowLook& row,
                                       const char* around, bool hasOwn, const Hear& hear) {
    const auto toggle = [](int number) {
        return formatText("pirates_alliance_btn_ranking_switch_%02d.png", number);
    };
    const std::string path = "/bounty_rankings/" + kind;
    // The number of the risers' toggle picture: 2 for players, 3 for alliances, and 1 when there
    // is no list around the player's own, which otherwise takes picture 1 itself.
    const int risers = !hasOwn ? 1 : kind == "user_" ? 2 : 3;
    std::vector<Ranking::List> lists;
    if (hasOwn) {
        lists.push_back({path + "around", row, around, toggle(1), true});
    }
    lists.push_back({path + "top", row, BOUNTY_TOP100_RANKING_TITLE.get(), toggle(4)});
    lists.push_back(
        {path + "rising_rankers", row, BOUNTY_HOTUP_RANKING_TITLE.get(), toggle(risers)});
    // Whichever list is loaded may bring the time of the next ranking, so all of them report to
    // the same place.
    for (Ranking::List& list : lists) {
        list.hear = hear;
    }
    return lists;
}

}  // namespace

Ranking Rankings::bounty() {
    // The mark that calls attention to the ranking is cleared as soon as this description is made,
    // before any list has been loaded.
    UserConditionModel::updateShowBountyRankingAttentionFlag(false);
    // This matters for the alliances' tab alone: without an alliance it has no list around one's
    // own. The players' tab has such a list for everybody.
    const bool isMember = UserAllianceDataManager::getInstance().getAllianceId() != 0;
    // Shared by the callbacks below, which live on after this call: hear writes it, isOutdated and
    // getClock read it. 0 means that no reply has told a time yet.
    const auto nextAt = std::make_shared<int64_t>(0);
    // The lists are outdated from the very second named: with 1000 they still hold at 999 and no
    // longer at 1000. An unknown time never makes them outdated.
    const auto isOutdated = [nextAt] { return *nextAt > 0 && *nextAt <= Login::getServerTime(); };
    const auto hear = [nextAt](const ServerObject& reply) {
        // A reply without a time above zero keeps the last one known, so the clock doesn't go
        // blank again.
        if (const int64_t time = reply.integer("next_ranking_aggregate_start_at"); time > 0) {
            *nextAt = time;
        }
    };
    return {.title = BOUNTY_RANKING_TITLE.get(),
            .titleLook = &UtilityForScene::title::SMALL_GREEN,
            .grounds = {{"pirates_alliance_tab_bg.png", {160, 386}},
                        {"pirates_alliance_base_aggregation_date.png", {280, 414}}},
            .tabs = {{.chosen = {"pirates_alliance_tab_btn_user.png", {94, 370}},
                      .other = "pirates_alliance_tab_btn_user_off.png",
                      .lists = createLists("user_", bountyPlayerRow(),
                                           BOUNTY_SOLO_RANKING_TITLE.get(), true, hear)},
                     {.chosen = {"pirates_alliance_tab_btn_alliance.png", {226, 370}},
                      .other = "pirates_alliance_tab_btn_alliance_off.png",
                      .lists = createLists("alliance_", allianceRow(),
                                           BOUNTY_ALLIANCE_RANKING_TITLE.get(), isMember, hear)}},
            .cursor = "ZurovezEraro_Ranking_tab_cursor.png",
            .entries = "rankings",
            .captionGround = {"pirates_alliance_base_ranking_caption.png", {155, 338}},
            // While the ranking is made anew it has no entries, and the clock says why.
            .explain = [](const Ranking::List&, const ServerObject&) { return Ranking::Message(); },
            .getClock = [nextAt, isOutdated]() -> std::string {
                // The clock has three states: empty until a time is known, a notice that the
                // ranking is being made from that time on, and the time left before it. The notice
                // goes away once a reply brings a later time.
                if (*nextAt == 0 || isOutdated()) {
                    return *nextAt == 0 ? "" : BOUNTY_RANKING_AGGREGATING.get();
                }
                return formatText(
                    BOUNTY_RANKING_REMAIN_TIME_DESCRIPTION.get(),
                    UtilityForDateTime::aboutLeftTimeStr(Login::getServerTime(), *nextAt));
            },
            .isOutdated = isOutdated};
}
