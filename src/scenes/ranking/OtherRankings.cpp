/*
 * Builds the descriptions that the ranking screens work from, for a festival, a board game and a
 * run: tabs, server paths, looks of rows, pictures and callbacks. Building one only stores the
 * paths of its lists; the festival's second tab is a page of its own, which sends its request when
 * it is created. Event, league, stage and server time are read from shared managers during the
 * build, so a description holds what was true at that moment, while its callbacks look again when
 * they run. A different league is shown by building a new description and opening a new screen
 * with it.
 */
#include <algorithm>
#include <ranges>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/rungame/RunPlay.h"
#include "data/user/Login.h"
#include "db/master/MstGreatFeastRankingScoreBase.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/gacha/BarLook.h"
#include "scenes/ranking/FestivalBonuses.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/great_feast_ranking.h"
#include "text/mapgame_ranking.h"
#include "text/rungame_ranking.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using ScreenPieces::pictureOf;

// ---- the festival -------------------------------------------------------------------------------

namespace {

// Serves both festival lists and the player's own row on the second tab, so a change here shows in
// all three. A slash in a member's name leads into a nested object: "user/nickname" is the
// nickname inside the entry's user.
RankingRowLook festivalRow() {
    return {.size = {292, 75},
            .ownGround = "gasha_outage_ranking_base_user_self.png",
            .ground = "gasha_outage_ranking_base_user.png",
            .badge = "common_ranking_label_%02d.png",
            .judge =
                [](int64_t rank, const std::string&) {
                    // Places count from 1. A rank of 0 or less means that there is no place, and
                    // becomes OutOfRange instead of being handed to Standing::of. The text
                    // argument plays no part here.
                    return rank > 0 ? Standing::of(rank)
                                    : Standing{.state = Standing::State::OutOfRange};
                },
            .badgePlace = {27, 63},
            .icon = "user/profile_character_id",
            .iconPlace = {36, 30},
            .iconSize = 48,
            .texts = {{.member = "user/nickname", .place = {75, 51}, .width = 160},
                      {.member = "ranking_score",
                       .place = {263, 33},
                       .anchor = 1,
                       .digits = RZLabelAtlas::FONT_TYPE_NUMBER_20},
                      {.member = "consumed_count",
                       .place = {274, 15},
                       .anchor = 1,
                       .digits = RZLabelAtlas::FONT_TYPE_NUMBER_20}},
            .ownMember = "user/id"};
}

// Comes once the server has told it.
void addOwnFestivalRow(RZNormalScene& screen, Node* page) {
    // Shared by the request, which fills it, and the closing callback, which reads it. Both run
    // after this function may have returned, so a local tree captured by reference would be gone
    // by then.
    const auto reply = std::make_shared<JsonTree>();
    askServer(
        &screen,
        [reply](RZHttpAgent& agent, AsyncCallback done) {
            callServer(
                agent,
                {.path = "/great_feasts/my_ranking", .errorHandling = HTTPERROR_HANDLING_CALLBACK},
                [reply](const JsonTree& answer) { *reply = answer; }, std::move(done));
        },
        [reply, page = WeakPointer<Node>(page)](ASYNC_RESULT) {
            // The value points into the reply's tree, which this callback keeps alive while the
            // row is built. The page is held weakly because it may be destroyed before the answer
            // arrives; in that case, or when the reply has no such member, no row is added and the
            // page stays as it is.
            const yajl_val own = ServerObject(*reply).member("ranking_data");
            if (page && own) {
                Node* row = RankingRow::create(festivalRow(), own, true);
                row->setPosition({14, 253});
                // The row arrives after the page's other pieces, which are added without an order
                // of their own; -1 puts it beneath them all the same.
                page->addChild(row, -1);
            }
        });
}

// How points are counted, as a list.
LTScrollView* createFestivalRules(const engine::Size& size) {
    using namespace rzresource::great_feast_ranking;
    using Row = masterdb8::MstGreatFeastRankingScoreBase;
    // Height of one line, from which the whole list is measured. The five fixed lines and 10
    // scores make 15 lines, so 240 in height; the view made for it is 162 high, so scrolling
    // begins with the eleventh line (176).
    constexpr float kLine = 16;
    // One line of the list: the text at the left and, if there are any, the points at the right.
    // An empty Line is a blank one that sets two sections apart.
    struct Line {
        std::string text;
        std::string points = {};
        bool isHeading = false;
    };
    std::vector<Line> lines{{.text = LABEL_SCORE_POINT.get(), .isHeading = true},
                            {.text = TEXT_BASE_SCORE.get()},
                            {.text = TEXT_CHARACTER_BONUS.get()},
                            {},
                            {.text = LABEL_BASE_SCORE.get(), .isHeading = true}};
    // The score rows must follow the fixed lines, since they belong under the last heading. They
    // are ordered by value and then by rarity, both from the highest down.
    for (const Row& row :
         findRows<Row>().orderByDescending(Row::Value).orderByDescending(Row::RarityId).all()) {
        lines.push_back(
            {row.description,
             formatText(TEXT_SCORE.get(), UtilityForKorvel::integerToZenkakuString(row.value))});
    }
    // Has to be sized after the last line is added, because its height and the first line's place
    // both come from the number of lines.
    Node* list = Node::create();
    list->setContentSize({size.width, kLine * static_cast<float>(lines.size())});
    // Lines are placed by their middle, counted from the bottom: with 10 lines the height is 160,
    // the first stands at 152 and the last at 8, half a line from either edge.
    float y = list->getContentSize().height - kLine / 2;
    for (const auto& [text, points, isHeading] : lines) {
        constexpr int kBesidePoints = 180;
        // Without a member no value is looked up, so a null entry will do and the format itself is
        // the text. Beside points the width is held to 180, from 13 to 193, to leave room for
        // them; a line without points gets 0 instead.
        RankingRow::addText(
            list,
            {.member = nullptr,
             .place = {13, y},
             .color = isHeading ? FontCodes::FONT_COLOR_ORANGE : FontCodes::FONT_COLOR_NORMAL,
             .width = points.empty() ? 0 : kBesidePoints,
             .format = text},
            nullptr);
        // Anchored at its right end, so points of different lengths line up at 278. Headings and
        // blank lines pass an empty text.
        RankingRow::addText(
            list, {.member = nullptr, .place = {278, y}, .anchor = 1, .format = points}, nullptr);
        y -= kLine;
    }
    return UtilityForScroll::createScrollView(size, list);
}

// The player's own points, and how they are counted.
Node* createFestivalPage(RZNormalScene& screen) {
    // Shared by the ground and the rules that lie on it, so both move together when it is changed.
    const engine::Rect area{10, 60, 300, 170};
    Node* page = Node::create();
    ScreenPieces::addPicture(page, {"gasha_outage_title_rank_self.png", {160, 333}});
    // Only starts the request: the page is returned without the row, which is put in its place
    // later.
    addOwnFestivalRow(screen, page);
    ScreenPieces::addPicture(page, {"gasha_outage_title_point_rule.png", {160, 245}});
    // The festival is looked up when the button is pressed, not when the page is built, so the
    // bonuses fit the server time of that moment.
    ScreenPieces::addButton(screen, page, {"common_btn_list_small.png", {290, 245}}, [&screen] {
        showFestivalBonuses(screen, MstGreatFeastModel::findShownId(Login::getServerTime()));
    });
    engine::NineSlice* ground =
        engine::NineSlice::create("gasha_outage_rule_info_bg.png", {0, 0, 16, 16}, {5, 5, 6, 6});
    ground->setContentSize(area.size());
    ground->setAnchorPoint({0, 0});
    ground->setPosition(area.origin());
    page->addChild(ground);
    // The ground reaches from 60 to 230. The rules are 8 less in height and start 4 higher, so
    // they fill 64 to 226 and leave a margin of 4 at both ends.
    LTScrollView* const rules = createFestivalRules({area.width, area.height - 8});
    rules->setAnchorPoint({0, 0});
    rules->setPosition(area.origin() + engine::Point{0, 4});
    page->addChild(rules);
    UtilityForList::addVerticalScrollBar(page, rules);
    return page;
}

// The screen below may belong to a festival that has ended meanwhile.
void leaveFestival(RZNormalScene& screen) {
    using Phase = MstGreatFeastModel::Phase;
    // Read once, so that both phases are judged by the same moment.
    const int64_t now = Login::getServerTime();
    if (MstGreatFeastModel::findIn(Phase::Open, now) ||
        MstGreatFeastModel::findIn(Phase::Giving, now)) {
        ScreenPieces::goBack(screen, {});
    } else {
        BarLook::tellFestivalEnd(screen);
    }
}

}  // namespace

// The first tab switches between two lists, the best and those around the player; the second shows
// a page instead of lists. Only the second list names a member for the player's own place, and
// "explain" relies on that to tell the two apart.
Ranking Rankings::festival() {
    using namespace rzresource::great_feast_ranking;
    const auto explain = [](const Ranking::List& list, const ServerObject&) -> Ranking::Message {
        // Tells which list is meant by how it is described, not by the reply: the list around the
        // player says that he is out of range, the list of the best that it is empty.
        if (list.ownRank) {
            return {TITLE_RANKING_OUT_OF_RANGE.get(), TEXT_AROUND_MY_RANK_OUT_OF_RANGE.get()};
        }
        return {TEXT_RANKING_RANNKING_EMPTY.get()};
    };
    Ranking ranking{
        .title = RANKING_SCENE_TITLE.get(),
        .background = "gasha_bg.png",
        .section = FOOTER_MENU_ADVENTURE,
        .grounds = {{"gasha_outage_ranking_tab_bg.png", {160, 371}}},
        .tabs = {{.chosen = {"gasha_outage_ranking_tab_rank_on.png", {97, 363}},
                  .other = "gasha_outage_ranking_tab_rank.png",
                  .lists = {{"/great_feasts/rankings", festivalRow(), LABEL_TOP_100.get(),
                             "common_btn_ranking_switch_02.png"},
                            {"/great_feasts/around_rankings", festivalRow(),
                             LABEL_AROUND_MY_RANK.get(), "common_btn_ranking_switch_01.png", false,
                             nullptr, "current_rank"}}},
                 {.chosen = {"gasha_outage_ranking_tab_self_on.png", {225, 363}},
                  .other = "gasha_outage_ranking_tab_self.png",
                  .createPage = createFestivalPage}},
        .entries = "ranking_datas",
        .messageGround = {"gasha_rate_content_bg_02.png", {160, 192}},
        .togglePlace = {288, 331},
        .captionGround = {"gasha_outage_ranking_base_caption.png", {155, 338}},
        .explain = explain,
        .giveUp = BarLook::festival().goBack,
        .goBack = leaveFestival};
    // An id of 0 means that no festival is shown; the ranking then gets neither the button nor a
    // way to create rewards. The id is copied into the callback, so the rewards stay those of the
    // festival found here even if the screen is left open for long.
    if (const int64_t id = MstGreatFeastModel::findShownId(Login::getServerTime())) {
        ranking.rewardsButton = {"common_ranking_btn_reward.png", {282, 409}};
        ranking.createRewards = [id](size_t) {
            return new RewardsScene(RewardPages::festival(id));
        };
        ranking.isBelowRewards = true;
    }
    return ranking;
}

// ---- the board game -----------------------------------------------------------------------------

namespace {

using League = MstMapGameLeagueModel;

// Friends have a mark; there may be ten thousand places.
std::vector<int64_t> getFriendIds() {
    std::vector<int64_t> ids;
    for (const auto& player : findRows<FriendModel>().all()) {
        ids.push_back(player.friendId);
    }
    // The binary search made for each row requires this order; unsorted ids would leave friends
    // without their mark. With 100 friends a row costs about seven comparisons.
    std::ranges::sort(ids);
    return ids;
}

// Out of range is only who is in the lowest league.
RankingRowLook leagueRow(const League* own, bool isLowest) {
    using namespace rzlayout::mapgame_ranking;
    // Runs for each row, long after this function has returned. It therefore holds its own copy of
    // the league instead of the pointer, and the friends are read once for the whole look rather
    // than once per row.
    const auto addMore = [friends = getFriendIds(), own = own ? std::optional(*own) : std::nullopt](
                             Node* row, yajl_val value, bool) {
        // The layout places its marks for a row at the top of a screen 480 high. Taking off 480 -
        // 72 = 408 makes them relative to the row: a mark at 444 lands at 36, its middle. The 72
        // has to match the height in the row's size below.
        constexpr float kBelow = 480 - 72;
        const ServerObject entry(value);
        const auto add = [row](const rzlayout::Layout& mark) {
            RankingRow::addPicture(row, mark.getFilename(),
                                   mark.getCenterPoint() - engine::Point{0, kBelow});
        };
        RankingRow::addBoardGameBadge(row, entry, {127, 58}, 0.68f);
        if (std::ranges::binary_search(friends, entry.object("user").integer("id"))) {
            add(RANKING_FRIEND);
        }
        const int rank = static_cast<int>(entry.integer("rank"));
        const std::string rate = entry.text("rank_rate");
        // A row gets at most one of the two marks, and promotion is tested first. Without a
        // league, as in the list of the best, it gets neither.
        if (own && own->isPromotionRank(rank, rate)) {
            add(RANKING_PROMOTION_ICON);
        } else if (own && own->isRelegationRank(rank, rate)) {
            add(RANKING_RELEGATION_ICON);
        }
    };
    // In "judge" a negative rank is passed on only for the lowest league; elsewhere it is raised
    // to 0 first, so -1 is judged as 0. The plus sign turns the lambda into a plain function
    // pointer, which gives both branches the same type.
    return {
        .size = {290, 72},
        .ownGround = "mapbattle_rank_bg_02.png",
        .ground = "mapbattle_rank_bg.png",
        .badge = "mapbattle_ranking_numbers_%02d.png",
        .bestPlaces = 4,
        .otherBadge = "mapbattle_ranking_numbers_00.png",
        .judge =
            isLowest
                ? Standing::ofBoardGame
                : +[](int64_t rank,
                      const std::string&
                          rate) { return Standing::ofBoardGame(std::max<int64_t>(rank, 0), rate); },
        .badgePlace = {32, 55},
        .icon = "leader_character_id",
        .iconPlace = {84, 50},
        .iconSize = 32,
        .pictures = {{"mapbattle_rank_text_s_bg.png", {191, 56}, {194, 16}},
                     {"mapbattle_rank_box_bg.png", {145, 12}},
                     {"treasurepoint_icon_s.png", {16, 12}},
                     {"mapbattle_rank_line_s.png", {145, 72}},
                     {"mapbattle_rank_line_s.png", {145, 0}}},
        .texts = {{.member = "user/achievement", .place = {136, 56}, .width = 92, .isTold = true},
                  {.member = "user/nickname", .place = {106, 37}, .width = 131},
                  {.member = "user/level", .place = {284, 42}, .anchor = 1, .format = "海賊Lv.%s"},
                  {.member = nullptr,
                   .place = {28, 12},
                   .pattern = FontCodes::FONT_PATTERN_8,
                   .format = rzresource::mapgame_ranking::RANKING_TREASUREPOINT_DESCRIPTION.get()},
                  {.member = "treasure_point", .place = {280, 12}, .anchor = 1, .format = "%s pt"}},
        .addMore = addMore,
        .ownMember = "user/id"};
}

// The event's leagues, the lowest first.
std::vector<League> getLeagues(int eventId) {
    // Callers rely on this order: the front is taken for the lowest league, and the popup walks it
    // backwards to put the highest on top.
    return findRows<League>(League::MapGameEventId == eventId).orderBy(League::LeagueNumber).all();
}

// Gives 0 when no event can be displayed at present. Callers must cope with finding no leagues for
// it.
int shownEvent() {
    const auto event = MapGameEventDataManager::getInstance().displayableEvents.current();
    return event ? int{event->serverId} : 0;
}

}  // namespace

// Offers a button for each league of the shown event and replaces the current screen with what
// "create" makes of the chosen id. Without leagues the popup has just its closing button.
void Rankings::pickLeague(RZNormalScene& screen,
                          const std::function<RZSceneBase*(int leagueId)>& create) {
    using namespace rzresource::mapgame_ranking;
    Popup popup{.title = LEAGUE_SELECT_TITLE,
                .rows = {8},
                .buttons = {{.label = LEAGUE_SELECT_CLOSE, .isBack = true}}};
    for (const League& league : getLeagues(shownEvent()) | std::views::reverse) {
        const std::string description = league.description;
        // A league without a description goes by its number, so league 2 is offered as "2".
        const std::string name =
            description.empty() ? std::to_string(league.leagueNumber.value()) : description;
        // The id and "create" are copied, because the league ends with its turn of the loop and
        // the button is pressed much later.
        const auto open = [&screen, create, id = int{league.serverId}] {
            screen.replaceScene(create(id));
        };
        popup.add(
            {8, PopupRow::buttons({{.label = formatText(LEAGUE_SELECT_LABEL_FORMAT.get(), name),
                                    .then = open,
                                    .size = RZCommonButton::BUTTON_MEDIUM_LARGE}})});
    }
    popup.add({8});
    screen.popups().show(popup);
}

// There are three pictures, so the number is held between 1 and 3 before it becomes an index:
// league 5 takes the third, and an id without a league the first.
Ranking::Picture Rankings::leagueButton(int leagueId) {
    using namespace rzlayout::mapgame_ranking;
    const rzlayout::Layout* const buttons[] = {&RANKING_LEAGUE_BUTTON_1, &RANKING_LEAGUE_BUTTON_2,
                                               &RANKING_LEAGUE_BUTTON_3};
    const League* const league = masterRow<League>(leagueId);
    return pictureOf(*buttons[std::clamp(league ? int{league->leagueNumber} : 1, 1, 3) - 1]);
}

Ranking::Picture Rankings::leagueTabsGround() {
    return {rzlayout::mapgame_ranking::RANKING_RANKING_SELECT_TAB.getFilename(), {160, 354}};
}

// Gives the pages alone. Whether they open by themselves is left to the caller, which sets "isDue"
// if it wants that.
Ranking::Help Rankings::boardGameHelp() {
    return {{"mapgame_help_rank_06.png", "mapgame_help_rank_01.png", "mapgame_help_rank_02.png",
             "mapgame_help_rank_03.png", "mapgame_help_rank_07.png"}};
}

// Needs no check for a player without a league: boardGame recognizes NO_LEAGUE and turns to the
// lowest one.
Ranking Rankings::ownBoardGame() {
    return boardGame(MapGameEventDataManager::getInstance().getMapGameEventUserLeagueId());
}

// Covers three cases. In the player's own league both tabs belong to this screen and the first is
// open. In another league the second is open, and a tab that belongs elsewhere leads to a new
// screen for his own. Without a league of his own the first tab is closed and no such way exists.
Ranking Rankings::boardGame(int leagueId) {
    using namespace rzresource::mapgame_ranking;
    using namespace rzlayout::mapgame_ranking;
    auto& game = MapGameEventDataManager::getInstance();
    const int ownId = game.getMapGameEventUserLeagueId();
    const bool hasOwn = ownId != MapGameEventDataManager::NO_LEAGUE;
    const bool isOwn = hasOwn && leagueId == ownId;
    const auto leagues = getLeagues(shownEvent());
    // Without any leagues the one asked for counts as the lowest, so that there is still an id to
    // work with.
    const int lowest = leagues.empty() ? leagueId : int{leagues.front().serverId};
    // Who has no league yet looks at the lowest.
    if (!masterRow<League>(leagueId)) {
        // Has to happen before the path, the row's look, the rewards and the name's picture are
        // made from the id. "isOwn" is settled above and is false for a player without a league,
        // whichever one he is shown.
        leagueId = lowest;
    }
    Ranking::Help help = boardGameHelp();
    // The answer is used up by asking, since it is true only once; ask only when the help can
    // really open.
    help.isDue = [] {
        return MapGameSettings::takeTutorial(MapGameSettings::TUTORIAL_FLAG_RANKING);
    };
    // The members must stand in the order in which Ranking declares them, or this doesn't compile.
    // The order of the tabs matters as well: 0 is the list around the player, whose path names no
    // league, and 1 the best of the league shown. Only the first is given the player's league, so
    // only there do rows carry marks for promotion and relegation.
    return {
        .title = SCENE_RANKING_TITLE.get(),
        .titleLook = &UtilityForScene::title::SMALL_BLUE,
        .information = SCENE_RANKING_INFORMATION.get(),
        .background = game.getCurrentDepartureDisplayFilename(),
        .header = HEADER_MAP_GAME,
        .section = FOOTER_MENU_ADVENTURE,
        .grounds = {leagueTabsGround(), pictureOf(RANKING_REWARD_BUTTON_CHAIN)},
        .tabs = {{.chosen = pictureOf(RANKING_MYSELF_RANKING_BUTTON),
                  .other = "mapbattle_rank_tab_btn_01_off.png",
                  .lists = {{.path = "/map_game_leagues/around_ranks",
                             .row = leagueRow(hasOwn ? masterRow<League>(ownId) : nullptr,
                                              ownId == lowest),
                             .pageCount = "max_page"}},
                  .isOpen = hasOwn},
                 {.chosen = pictureOf(RANKING_TOP100_RANKING_BUTTON),
                  .other = "mapbattle_rank_tab_btn_02_off.png",
                  .lists = {{.path = "/map_game_leagues/" + std::to_string(leagueId) + "/ranks",
                             .row = leagueRow(nullptr, leagueId == lowest),
                             .pageCount = "max_page"}}}},
        .cursor = RANKING_TAB_SELECTED_FRAME.getFilename(),
        .cursorPlace = {0, -1},
        .firstTab = isOwn ? 0u : 1u,
        .createForTab = isOwn || !hasOwn ? std::function<RZSceneBase*(size_t)>()
                                         : [ownId](size_t tab) -> RZSceneBase* {
            // Built only when the tab is pressed, so the two screens don't create each other
            // endlessly. The new one shows the player's own league and therefore needs no way of
            // this kind itself. The pressed tab replaces the first tab that boardGame chose.
            Ranking own = boardGame(ownId);
            own.firstTab = tab;
            return new RankingScene(std::move(own));
        },
        .entries = "rank_data",
        .listTop = 284,
        .listBottom = 80,
        // It may be that nobody plays there yet.
        .explain = [](const Ranking::List&, const ServerObject&) { return Ranking::Message(); },
        .rewardsButton = pictureOf(RANKING_REWARD_BUTTON),
        .createRewards =
            [leagueId](size_t) { return new RewardsScene(RewardPages::leagueRanking(leagueId)); },
        .isBelowRewards = true,
        .help = std::move(help),
        .league = Ranking::League{.name = leagueButton(leagueId),
                                  .text = isOwn ? "" : NON_AFFILIATION_LEAGUE.get()},
        .chooseOther =
            [](RZNormalScene& screen) {
                pickLeague(screen, [](int other) -> RZSceneBase* {
                    // The league that he picks opens with its best players.
                    Ranking next = boardGame(other);
                    // Needed for the player's own league, where boardGame would have chosen tab 0.
                    next.firstTab = 1;
                    return new RankingScene(std::move(next));
                });
            },
        .giveUp = &RZSceneBase::goHome};
}

// ---- the run ------------------------------------------------------------------------------------

Ranking Rankings::runGame() {
    using namespace rzresource::rungame_ranking;
    // Both lists share this look. The score ends at 253 and the unit's text begins at 255, so they
    // stay side by side however long the score is.
    const RankingRowLook row{
        .size = {278, 70},
        .gap = -6,
        .ownGround = "rungame_ranking_list_banner_01.png",
        .ground = "rungame_ranking_list_banner_02.png",
        .icon = "character_id",
        .iconPlace = {27, 28},
        .iconSize = 40,
        .texts = {{.member = "rank",
                   .place = {48, 57},
                   .anchor = 0.5f,
                   .pattern = FontCodes::FONT_PATTERN_9,
                   .format = "%s位"},
                  {.member = "achievement", .place = {57, 40}, .width = 120, .isTold = true},
                  {.member = "nickname", .place = {57, 20}, .width = 120},
                  {.member = "score", .place = {253, 42}, .anchor = 1},
                  {.member = nullptr, .place = {255, 42}, .format = POINT_TEXT.get()},
                  {.member = "level", .place = {264, 20}, .anchor = 1, .format = "海賊Lv.%s"}}};
    // Attached to both lists, so whichever reply comes in, the run learns its rank from it.
    const auto hear = [](const ServerObject& reply) { RunPlay::getInstance().takeRank(reply); };
    const RunPlay& play = RunPlay::getInstance();
    // Fixed for both lists when the ranking is built: event 7 and stage 3 give
    // "?run_game_event_id=7&run_game_event_stage_num=3". After a change of stage a new ranking has
    // to be built.
    const std::string query =
        formatText("?run_game_event_id=%d&run_game_event_stage_num=%d", play.eventId, play.stage);
    // Sets no title, background or section, as those serve only a ranking with a screen of its
    // own. The tabs' pictures are placed by their lower left corner, unlike the usual middle, and
    // the list takes the height from 132 to 367.
    return {.tabs = {{.chosen = {"rungame_ranking_btn_self_on.png", {32, 372}, {}, {0, 0}},
                      .other = "rungame_ranking_btn_self_off.png",
                      .lists = {{.path = "/run_game_events/ranking_around_user" + query,
                                 .row = row,
                                 .hear = hear}}},
                     {.chosen = {"rungame_ranking_btn_top_on.png", {164, 372}, {}, {0, 0}},
                      .other = "rungame_ranking_btn_top_off.png",
                      .lists = {{.path = "/run_game_events/ranking_top" + query,
                                 .row = row,
                                 .hear = hear}}}},
            .entries = "ranking_datas",
            .listTop = 367,
            .listBottom = 132,
            .listWidth = 284,
            .messageGround = {"rungame_top_pop_bg.png", {160, 240}},
            .explain = [](const Ranking::List&, const ServerObject&) -> Ranking::Message {
                // The same words serve both lists, and the reply isn't looked at.
                return {RUNGAME_NOT_RANKING_LIST_TEXT.get()};
            }};
}
