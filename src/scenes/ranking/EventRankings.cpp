/*
 * Describes the rankings of the raid and of the alliances' arena event, and opens them. openEvent
 * fetches the player's standing, and Rankings::event turns it into tabs, lists and callbacks by
 * way of createRaid or createArenaEvent. Three things decide what is on offer: membership opens
 * the page of the alliance's rank, isHeld opens the tabs with lists, and having taken part adds
 * the list around the player. The callbacks keep copies of the standing, since pages and rewards
 * are created later.
 */
#include "db/master/MstAssaultRumbleEventAllianceRankRateReward.h"
#include "db/master/MstAssaultRumbleEventRankReward.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventRankRewardModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/ranking/AllianceRankPage.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/paar_ranking.h"
#include "text/vinclabattle_ranking.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/layout/paar_reward.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/layout/vinclabattle_ranking.h"
#include "ui/layout/vinclabattle_reward.h"
#include "ui/layout/zurovez_eraro_assault_rumble_ranking.h"
#include "ui/scene/AskServer.h"
#include "ui/util/AllianceRankEmblemHelper.h"

using namespace rzresource::vinclabattle_ranking;
namespace layout = rzlayout::vinclabattle_ranking;
using engine::Node;
using Text = RankingRowLook::Text;

// Raids and the alliances' arena event.

namespace {

constexpr const char* kEmblem = "pirates_alliance_rank_%02d_%02d.png";

// A fixed caption: as it has no member, its format is shown as it stands and nothing is read from
// the entry.
Text say(const rzresource::StringResource& text, const engine::Point& place) {
    return {.member = nullptr, .place = place, .format = text.get()};
}

// In the look of its layout, whose width it keeps.
Text say(const rzresource::StringResource& text, const engine::Point& place,
         const rzlayout::Layout& layout) {
    // The layout gives the font, the color and the width but not the position, which comes from
    // place. A width with a fraction is cut to a whole number.
    return {.member = nullptr,
            .place = place,
            .pattern = layout.getFontPattern(),
            .color = layout.getFontColor(),
            .width = static_cast<int>(layout.getRect().width),
            .format = text.get()};
}

// The anchor of 1 makes place the right end, so longer numbers grow to the left and columns stay
// even. With a null member the format itself is shown, which serves for figures that are missing.
Text number(const char* member, const engine::Point& place, const char* format = "%s",
            FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_9) {
    return {.member = member, .place = place, .anchor = 1, .pattern = pattern, .format = format};
}

// In smaller digits, since a bounty is longer than the other numbers.
Text bounty(const char* member) {
    // The place is the same in all rows that use this, so they have to keep that corner free and
    // set the caption at the same height of 13.
    return number(member, {278, 13}, "%s", FontCodes::FONT_PATTERN_8);
}

RankingRowLook raidPlayerRow() {
    // Captions are given by their left end and numbers by their right end. The points, for
    // example, begin with a caption at 66 and end at 186, just before the caption of the battles
    // at 192. A longer number therefore runs towards its own caption and not into the next column.
    return {.size = {290, 70},
            .gap = 6,
            .ownGround = "vinclabattle_list_base_user_self.png",
            .ground = "vinclabattle_list_base_user.png",
            .badge = "vinclabattle_label_ranking_%02d.png",
            .badgePlace = {27, 70},
            .icon = "character_id",
            .iconPlace = {32, 37},
            .iconSize = 56,
            .texts = {{.member = "nickname", .place = {66, 56}, .width = 135},
                      say(INDIVIDUAL_RANKING_ITEM_LEVEL_TITLE, {210, 56},
                          layout::INDIVIDUAL_RANKING_ITEM_LEVEL_TITLE),
                      number("level", {282, 56}),
                      say(INDIVIDUAL_RANKING_ITEM_VINCLA_BATTLE_POINT_TITLE, {66, 35},
                          layout::INDIVIDUAL_RANKING_ITEM_VINCLA_BATTLE_POINT_TITLE),
                      number("vincla_battle_point", {186, 35}, "%spt"),
                      say(INDIVIDUAL_RANKING_ITEM_BATTLE_COUNT_TITLE, {192, 35},
                          layout::INDIVIDUAL_RANKING_ITEM_BATTLE_COUNT_TITLE),
                      number("battle_count", {282, 35}, "%s回"),
                      say(INDIVIDUAL_RANKING_ITEM_RESCUE_COUNT_TITLE, {72, 15},
                          layout::INDIVIDUAL_RANKING_ITEM_RESCUE_COUNT_TITLE),
                      number("rescue_count", {152, 15}, "%s回"),
                      say(INDIVIDUAL_RANKING_ITEM_BOUNTY_TITLE, {166, 13},
                          layout::INDIVIDUAL_RANKING_ITEM_BOUNTY_TITLE),
                      bounty("bounty")},
            .own = RankingRowLook::Own::UserCode,
            .ownMember = "code"};
}

// One that was disbanded keeps its place, but has no figures.
void addAlliance(Node* row, yajl_val value, bool) {
    const ServerObject entry(value);
    // An id of 0 stands for a disbanded alliance. Its entry still has a place in the ranking, so
    // the row is drawn, but nothing else about the alliance is read from it.
    const bool isThere = entry.integer("id") != 0;
    // The loop works on copies, so the member can be cleared for a disbanded alliance. Points and
    // bounty then both show the fixed text for a missing figure, at their usual places.
    for (Text text : {number("vincla_battle_point", {282, 35}, "%spt"), bounty("total_bounty")}) {
        if (!isThere) {
            text.member = nullptr;
            text.format = ALLIANCE_RANKING_ITEM_DISBOUNDED_NUMBER.get();
        }
        RankingRow::addText(row, text, value);
    }
    const Text name{.member = "name", .place = {98, 56}, .width = 105};
    // The fixed name takes over the place of the real one but not its width of 105.
    RankingRow::addText(
        row, isThere ? name : say(ALLIANCE_RANKING_ITEM_DISBOUNDED_NAME, name.place), value);
    if (isThere) {
        RankingRow::addText(row,
                            say(ALLIANCE_RANKING_ITEM_MEMBER_COUNT_TITLE, {64, 15},
                                layout::ALLIANCE_RANKING_ITEM_MEMBER_COUNT_TITLE),
                            value);
        Text members = number("member_count", {128, 15}, "%s/10");
        // number sets no color, while the caption beside it takes one from its layout. Copying
        // that color keeps the two alike.
        members.color = layout::ALLIANCE_RANKING_ITEM_MEMBER_COUNT_TITLE.getFontColor();
        RankingRow::addText(row, members, value);
        RankingRow::addPicture(row,
                               AllianceRankEmblemHelper::getAllianceRankEmblemName(
                                   entry.integer("vincla_alliance_rank_id"), kEmblem),
                               {78, 56}, 0.8f);
    } else {
        // Black with an alpha of 127 out of 255 covers about half. It is as large as the whole row
        // and is added after the texts above, so that it dims them too.
        row->addChild(engine::ColorLayer::create({0, 0, 0, 127}, row->getContentSize()));
    }
}

RankingRowLook raidAllianceRow() {
    // The table holds what is the same for all entries; what depends on whether the alliance still
    // exists is left to addAlliance. The number beside the level's caption has no member, so it
    // shows the fixed text for a missing figure in each row.
    return {.size = {290, 70},
            .gap = 6,
            .ownGround = "vinclabattle_list_base_alliance_self.png",
            .ground = "vinclabattle_list_base_alliance.png",
            .badge = "vinclabattle_label_ranking_%02d.png",
            .badgePlace = {27, 70},
            .icon = "character_id",
            .iconPlace = {32, 37},
            .iconSize = 56,
            .texts = {say(ALLIANCE_RANKING_ITEM_LEVEL_TITLE, {210, 56},
                          layout::ALLIANCE_RANKING_ITEM_LEVEL_TITLE),
                      number(nullptr, {282, 56}, ALLIANCE_RANKING_ITEM_DISBOUNDED_NUMBER.get()),
                      say(ALLIANCE_RANKING_ITEM_VINCLA_BATTLE_POINT_TITLE, {84, 35},
                          layout::ALLIANCE_RANKING_ITEM_VINCLA_BATTLE_POINT_TITLE),
                      say(ALLIANCE_RANKING_ITEM_TOTAL_BOUNTY_TITLE, {144, 13},
                          layout::ALLIANCE_RANKING_ITEM_TOTAL_BOUNTY_TITLE)},
            .addMore = addAlliance,
            .own = RankingRowLook::Own::AllianceId};
}

RankingRowLook arenaPlayerRow() {
    return {
        .size = {290, 78},
        .ownGround = "assault_rumble_list_base_self.png",
        .ground = "assault_rumble_list_base_user.png",
        .badge = "assault_rumble_label_ranking_%02d.png",
        .badgePlace = {28, 68},
        .icon = "user/character_id",
        .iconPlace = {32, 41},
        .iconSize = 56,
        .texts = {{.member = "user/nickname", .place = {66, 56}, .width = 135},
                  say(rzresource::paar_ranking::INDIVIDUAL_RANKING_ITEM_LEVEL_TITLE, {210, 56}),
                  number("user/level", {282, 56}),
                  say(rzresource::paar_ranking::INDIVIDUAL_RANKING_ITEM_BOUNTY_TITLE, {166, 13}),
                  bounty("user/bounty")},
        .addMore =
            [](Node* row, yajl_val entry, bool) {
                // The score is written in picture digits, which the table of texts doesn't offer,
                // so it is added here. It lies in an object of its own inside the entry, beside
                // the one of the user.
                RZCompactLabelAtlas::add(row,
                                         ServerObject(entry)
                                             .object("user_assault_rumble_event")
                                             .integer("total_max_score"),
                                         RZCompactLabelAtlas::ASSAULT_RUMBLE_SINGLE_SCORE,
                                         {280, 35});
            },
        .own = RankingRowLook::Own::UserCode,
        .ownMember = "user/code"};
}

Ranking::Tab createTab(const std::string& pictures, int number, float x, bool isOpen,
                       const std::string& locked) {
    constexpr float kY = 371;
    // pictures is a pattern without a file ending. For number 2 of the raid it gives
    // vinclabattle_btn_tab_ranking_02, which becomes a .png for the chosen tab and an _off.png for
    // an open one that isn't chosen. A closed tab shows the picture passed as locked.
    const std::string file = formatText(pictures, number);
    return {.chosen = {file + ".png", {x, kY}},
            .other = isOpen ? file + "_off.png" : locked,
            .isOpen = isOpen};
}

// path and suffix enclose the name of the list: for event 7 the raid's alliances come from
// /vincla_battle_events/7/alliance_around_ranks and alliance_top_ranks. The arena event passes an
// empty suffix. The top list is there in any case; the one around the player or his alliance
// stands before it when hasOwn is set.
std::vector<Ranking::List> createLists(const std::string& path, const char* suffix,
                                       const RankingRowLook& row, const std::string& toggle,
                                       int aroundPicture, int topPicture,
                                       const rzresource::StringResource& around,
                                       const rzresource::StringResource& top, bool hasOwn) {
    std::vector<Ranking::List> lists;
    if (hasOwn) {
        lists.push_back(
            {path + "around" + suffix, row, around.get(), formatText(toggle, aroundPicture), true});
    }
    lists.push_back({path + "top" + suffix, row, top.get(), formatText(toggle, topPicture)});
    return lists;
}

bool hasTakenPart(const EventStanding& standing) {
    // Any state other than NotTakenPart counts. The answer decides just whether the list around
    // the player is offered, not whether the tab is open.
    return standing.own.state != Standing::State::NotTakenPart;
}

Ranking createRaid(const EventStanding& standing, bool isHeld) {
    const std::string pictures = "vinclabattle_btn_tab_ranking_%02d";
    const std::string toggle = "vinclabattle_btn_ranking_switch_%02d.png";
    const std::string path = "/vincla_battle_events/" + std::to_string(standing.eventId) + "/";
    // The title, the first tab and the ground of the caption are not set here, since event fills
    // them in for both kinds.
    Ranking ranking{
        .titleLook = &UtilityForScene::title::SMALL_BLACK,
        .background = rzlayout::vinclabattle_areaselect::BG.getFilename(),
        .darkness = 0.5f,
        .section = FOOTER_MENU_ADVENTURE,
        .grounds = {ScreenPieces::pictureOf(rzlayout::vinclabattle_reward::VINCLA_TAB_AND_LIST_BG)},
        .cursor = "vinclabattle_cursor_tab_03.png",
        .keepsPart = true,
        .giveUp = &RZSceneBase::goHome};
    // This tab depends on membership alone. It stays open for a member even when no ranking is
    // held, as it shows the rank of his alliance and no list.
    Ranking::Tab rank = createTab(pictures, 1, 60, standing.isMember,
                                  "vinclabattle_btn_tab_ranking_01_disable.png");
    rank.createPage = [standing](RZNormalScene&) { return createAllianceRankPage(standing); };
    Ranking::Tab alliances =
        createTab(pictures, 2, 160, isHeld, "vinclabattle_btn_tab_ranking_02_disable.png");
    // A member sees the alliances around his own even if he hasn't fought himself. The players'
    // tab below goes by his own part instead.
    alliances.lists = createLists(path + "alliance_", "_ranks", raidAllianceRow(), toggle, 1, 3,
                                  CAPTION_ALLIANCE_RANKING, CAPTION_TOP100, standing.isMember);
    Ranking::Tab players =
        createTab(pictures, 3, 260, isHeld, "vinclabattle_btn_tab_ranking_03_disable.png");
    players.lists = createLists(path + "user_", "_ranks", raidPlayerRow(), toggle, 1, 2,
                                CAPTION_INDIVIDUAL_RANKING, CAPTION_TOP100, hasTakenPart(standing));
    // The order matters: event starts members on the first tab and all others on the last, so the
    // alliance's rank must stay in front and the players at the end.
    ranking.tabs = {rank, alliances, players};
    ranking.rewardsButton =
        ScreenPieces::pictureOf(rzlayout::vinclabattle_ranking::RANKING_REWARD_BUTTON);
    // The index of the chosen tab is handed on to the rewards, so moving a tab here also changes
    // what RewardPages::event is asked for.
    ranking.createRewards = [standing](size_t tab) {
        return new RewardsScene(RewardPages::event(standing, tab));
    };
    return ranking;
}

Ranking createArenaEvent(const EventStanding& standing, bool isHeld) {
    const std::string pictures = "assault_rumble_ranking_btn_tab_%02d";
    Ranking ranking{.background = rzlayout::paar_reward::BG.getFilename(),
                    .section = FOOTER_MENU_ARENA,
                    .grounds = ScreenPieces::arenaEventGrounds(),
                    .cursor = "assault_rumble_ranking_cursor_btn.png",
                    .isBelowRewards = true};
    // The picture given for a closed tab is the same as that of an open one that isn't chosen. The
    // lock set below is what makes the difference visible here, where the raid has a separate
    // picture.
    Ranking::Tab rank =
        createTab(pictures, 1, 94, standing.isMember, "assault_rumble_ranking_btn_tab_01_off.png");
    rank.lock = "assault_rumble_ranking_btn_tab_lock.png";
    rank.createPage = [standing](RZNormalScene&) { return createAllianceRankPage(standing); };
    Ranking::Tab players =
        createTab(pictures, 2, 226, isHeld, "assault_rumble_ranking_btn_tab_02_off.png");
    // Unlike the raid's paths, this one doesn't name the event, so the id of the standing plays no
    // part in the request.
    players.lists = createLists("/assault_rumble_event/rank/user/", "", arenaPlayerRow(),
                                "assault_rumble_ranking_btn_switch_%02d.png", 1, 2,
                                rzresource::paar_ranking::CAPTION_INDIVIDUAL_RANKING,
                                rzresource::paar_ranking::CAPTION_TOP100, hasTakenPart(standing));
    ranking.tabs = {rank, players};
    ranking.rewardsButton =
        ScreenPieces::pictureOf(rzlayout::zurovez_eraro_assault_rumble_ranking::SHOW_REWARD_BUTTON);
    // The chosen tab is ignored. Members are sent to page 0 of the rewards and everybody else to
    // page 1.
    ranking.createRewards = [standing](size_t) {
        return new RewardsScene(RewardPages::event(standing, standing.isMember ? 0 : 1));
    };
    ranking.togglePlace = {286, 332};
    return ranking;
}

}  // namespace

bool Rankings::isHeld(const EventStanding& standing) {
    // The raid's models are asked with an int, while the queries for the arena event below compare
    // the id in its full width.
    const auto event = static_cast<int>(standing.eventId);
    if (standing.event == AllianceRank::Event::Raid) {
        // For a raid, rewards in either table are enough.
        return MstVinclaBattleEventRankRewardModel::isExist(event) ||
               MstVinclaBattleEventAllianceRankRewardModel::isExist(event);
    }
    using Players = masterdb10::MstAssaultRumbleEventRankReward;
    using Alliances = masterdb10::MstAssaultRumbleEventAllianceRankRateReward;
    // Here both tables need rows for the event. With rewards for players and none for alliances, a
    // raid would count as held but this event would not.
    return findRows<Players>(Players::AssaultRumbleEventId == standing.eventId).isExist() &&
           findRows<Alliances>(Alliances::AssaultRumbleEventId == standing.eventId).isExist();
}

Ranking Rankings::event(const EventStanding& standing) {
    Ranking ranking = standing.event == AllianceRank::Event::Raid
                          ? createRaid(standing, isHeld(standing))
                          : createArenaEvent(standing, isHeld(standing));
    ranking.title = SCENE_TITLE_CURRENT_RANKING.get();
    // The last tab is that of the players in both events: index 2 of the raid's three tabs, index
    // 1 of the arena event's two. The tabs must not be empty, since size() - 1 would then wrap
    // around to a huge number.
    ranking.firstTab = standing.isMember ? 0 : ranking.tabs.size() - 1;
    ranking.captionGround = {standing.event == AllianceRank::Event::Raid
                                 ? "vinclabattle_base_ranking_caption.png"
                                 : "assault_rumble_ranking_caption.png",
                             {155, 338}};
    return ranking;
}

// leave is optional. If given, it receives the step that opens the new screen and decides when to
// run it, for instance after a closing animation; if it is empty, the screen opens as soon as the
// standing has arrived.
void Rankings::openEvent(RZNormalScene& screen, AllianceRank::Event event, int64_t eventId,
                         const std::function<void(std::function<void()> then)>& leave) {
    // The event and its id are copied into the request, because they are needed when it is sent,
    // which may be after this call has returned.
    askServer(
        &screen,
        [=](RZHttpAgent& agent, EventStanding::Callback done) {
            EventStanding::fetch(event, eventId, agent, std::move(done));
        },
        [&screen, leave](ASYNC_RESULT result, const EventStanding& standing) {
            // After a failure nothing is opened and leave isn't called either, so the present
            // screen stays as it was.
            if (result != ASYNC_RESULT_SUCCESS) {
                return;
            }
            // The standing is copied, as leave may run this long after the answer is gone. The
            // screen is held by reference and must still exist at that time.
            const auto open = [&screen, standing] {
                // Without an alliance and a ranking there are only the rewards to look at.
                if (standing.isMember || isHeld(standing)) {
                    // A member gets here even when no ranking is held. His tabs with lists are
                    // closed then, but he starts on his alliance's rank, which is open.
                    screen.pushScene(new RankingScene(Rankings::event(standing)));
                    return;
                }
                RewardsPage rewards = RewardPages::event(standing);
                // Clearing this takes the way from the rewards to the ranking out of the page,
                // since there is no ranking to go to.
                rewards.createRanking = {};
                screen.pushScene(new RewardsScene(std::move(rewards)));
            };
            leave ? leave(open) : open();
        });
}
